import type { GestureResponderEvent } from 'react-native';
import { forgetTouch, noteAct, noteRowsMoved, noteTouch, onTap, watchFinger } from './doubleTap';

const press = jest.fn<void, []>();
beforeEach(() => {
  press.mockReset();
  noteAct();
  jest.useFakeTimers();
});
afterEach(() => jest.useRealTimers());

const touchAt = (pageY: number) => {
  const touch = { pageX: 200, pageY, timestamp: Date.now() };
  noteTouch(touch);
  return { nativeEvent: touch } as unknown as GestureResponderEvent;
};
const tap = (pageY = 500) => onTap(press).onPress(touchAt(pageY));
const wait = (ms: number) => jest.advanceTimersByTimeAsync(ms);

/** The next press starts an action that takes so long. */
const answerAfter = (ms: number) =>
  press.mockImplementationOnce(() =>
    watchFinger(new Promise((resolve) => setTimeout(resolve, ms))),
  );

test.each([
  ['the second half of a double tap', [250], 500, 1],
  ['a third tap of an impatient finger', [250, 200], 500, 1],
  ['a later tap', [500], 500, 2],
  ['every other of many quick taps', [300, 300, 300], 500, 2],
  ['a tap on the control beside it', [250], 550, 2],
])('after a control was pressed, %s', async (_, gaps, pageY, presses) => {
  tap();
  for (const gap of gaps) {
    await wait(gap);
    tap(pageY);
  }
  expect(press).toHaveBeenCalledTimes(presses);
});

const scroll = (pageY = 500) => {
  touchAt(pageY);
  forgetTouch();
};
const scrollElsewhere = () => scroll(300);
const tapElsewhere = () => touchAt(300);
/** Its button is disabled while the action runs. */
const tapDisabled = () => touchAt(500);

type Steps = [after: number, does?: () => void][];
const go = async (steps: Steps) => {
  for (const [after, does = tap] of steps) {
    await wait(after);
    does();
  }
};

test.each<[string, Steps, number]>([
  ['a tap right after its end', [[850]], 1],
  ['a tap once that could be seen', [[1_150]], 2],
  ['a slow finger that taps on', [[850], [850]], 1],
  ['one that strays', [[850], [850, () => tap(524)]], 1],
  ['one that never stops', [[850], [850], [850], [850]], 2],
  ['one that has tapped meanwhile', [[550, tapDisabled], [700]], 1],
  ['one that has stopped since', [[550, tapDisabled], [1_050]], 2],
  ['one that has slipped', [[550, tapDisabled], [350, scroll], [700]], 1],
  ['whoever double-taps every button', [[250], [900]], 2],
  ['whoever tries again after a tap that came a little early', [[1_050], [600]], 2],
  ['whoever has scrolled from there', [[600, scroll], [250]], 2],
  ['whoever has scrolled from elsewhere', [[250], [350, scrollElsewhere], [250]], 2],
  ['whoever has pressed something else', [[300, tapElsewhere], [550]], 2],
  ['whoever has typed or gone back', [[300, noteAct], [550]], 2],
])('where an action has run for 800 ms: %s', async (_, steps, presses) => {
  answerAfter(800);
  tap();
  await go(steps);
  expect(press).toHaveBeenCalledTimes(presses);
});

test('a finger that taps on at the pace of a double tap presses nothing new', async () => {
  answerAfter(600);
  tap();
  await go([[480], [480], [480]]);
  expect(press).toHaveBeenCalledTimes(1);
});

test('nobody can see the end of an action before a slow phone has rendered it', async () => {
  answerAfter(800);
  tap();
  const render = () => jest.setSystemTime(Date.now() + 400);
  await go([[820, render], [50]]);
  expect(press).toHaveBeenCalledTimes(1);
});

test('the question about the next row can be answered where the one before was', async () => {
  answerAfter(800);
  tap();
  // Of these the first opens the question.
  await go([[600], [600]]);
  expect(press).toHaveBeenCalledTimes(3);
});

test.each<[string, Steps, number]>([
  ['a finger that taps on deletes nothing that has moved there', [[600]], 1],
  ['one that has pressed something else since means it', [[300, tapElsewhere], [300]], 2],
])('rows move while one is being deleted: %s', async (_, steps, deletions) => {
  answerAfter(800);
  tap();
  await wait(50);
  noteRowsMoved();
  await go(steps);
  expect(press).toHaveBeenCalledTimes(deletions);
});

test('the row that moves up when the one above it has gone is not deleted in its place', async () => {
  answerAfter(800);
  tap(400);
  await wait(600);
  answerAfter(800);
  tap();
  await go([[600]]);
  expect(press).toHaveBeenCalledTimes(2);
});
