import type { GestureResponderEvent } from 'react-native';
import {
  forgetTouch,
  hitsNewView,
  noteAct,
  noteEarlyTap,
  noteNewView,
  noteRowsMoved,
  onButtonTap,
  onTap,
  watchFinger,
} from './doubleTap';

/** When a touch begins that becomes a scroll. */
const SCROLL = 600;
/** The same, but it begins at another place. */
const SCROLL_ELSEWHERE = 601;

let now = 0;
beforeEach(() => {
  now += 10_000;
});

test.each([
  ['the second half of a double tap', { after: 250, pageY: 505 }, true],
  ['a later tap', { after: 500, pageY: 500 }, false],
  ['a tap beside the spot that opened it', { after: 250, pageY: 550 }, false],
])('in a modal that has just opened, %s', (_, { after, pageY }, isStopped) => {
  expect(hitsNewView({ pageX: 200, pageY: 500, timestamp: now })).toBe(false);
  noteNewView();
  const second = { pageX: 200, pageY, timestamp: now + after };
  expect(hitsNewView(second)).toBe(isStopped);
  const press = jest.fn();
  onTap(press)({ nativeEvent: second } as GestureResponderEvent);
  expect(press).toHaveBeenCalledTimes(isStopped ? 0 : 1);
  // A third tap of an impatient finger means as little as the second.
  expect(hitsNewView({ ...second, timestamp: now + after + 50 })).toBe(isStopped);
});

test.each([
  ['a finger that taps on', { after: 700, pageY: 505 }, true],
  ['a tap once the change could be seen', { after: 1_000, pageY: 500 }, false],
  ['a tap elsewhere', { after: 700, pageY: 550 }, false],
])('after a tap on a control whose action still runs, %s', (_, { after, pageY }, isStopped) => {
  const early = { pageX: 200, pageY: 500, timestamp: now, changedTouches: [] };
  noteEarlyTap({ nativeEvent: early } as unknown as GestureResponderEvent);
  expect(hitsNewView({ pageX: 200, pageY, timestamp: now + after })).toBe(isStopped);
  forgetTouch();
  expect(hitsNewView({ pageX: 200, pageY, timestamp: now + after })).toBe(false);
});

test.each([
  ['a tap right after its end', [0], 250, true],
  ['a tap after that could be seen', [0], 350, false],
  ['a finger that taps on', [0, 250, 500], 950, true],
  ['a tap once the finger has stopped', [0, 250], 1_050, false],
  ['a tap after scrolling from there', [0, SCROLL], 250, false],
  ['a finger that taps on and slips', [0, 250, SCROLL], 950, true],
  ['a tap after a double tap and a scroll from elsewhere', [0, 250, SCROLL_ELSEWHERE], 250, false],
])('after an action that ran for 800 ms, %s', (_, taps, later, isStopped) => {
  jest.useFakeTimers();
  let noteEnd = () => {};
  const press = onTap(() => {
    noteEnd = watchFinger();
  });
  for (const after of taps) {
    const pageY = after === SCROLL_ELSEWHERE ? 300 : 500;
    const nativeEvent = { pageX: 200, pageY, timestamp: now + after };
    expect(hitsNewView(nativeEvent)).toBe(false);
    if (after >= SCROLL) forgetTouch();
    if (after === 0) press({ nativeEvent } as GestureResponderEvent);
  }
  noteEnd();
  jest.advanceTimersByTime(later);
  const next = { pageX: 200, pageY: 500, timestamp: now + 800 + later };
  expect(hitsNewView(next)).toBe(isStopped);
  forgetTouch();
  expect(hitsNewView(next)).toBe(false);
  jest.runAllTimers();
  jest.useRealTimers();
});

const pressAt = (pageY: number, after: number) => {
  const nativeEvent = { pageX: 200, pageY, timestamp: now + after };
  hitsNewView(nativeEvent);
  onTap(watchFinger)({ nativeEvent } as GestureResponderEvent);
};
const pressElsewhere = () => pressAt(300, 300);
const pressNextRow = () => {
  hitsNewView({ pageX: 200, pageY: 500, timestamp: now + 300 });
  forgetTouch();
  pressAt(500, 600);
};

describe.each([
  ['pressed something else', pressElsewhere],
  ['scrolled to the next row and pressed that', pressNextRow],
  ['typed', noteAct],
])('whoever has %s since', (_, does) => {
  const nativeEvent = { pageX: 200, pageY: 500, timestamp: 0, changedTouches: [] };

  test.each([true, false])(
    'can press the same spot at once, also while it runs: %s',
    (isRunning) => {
      let noteEnd = () => {};
      const first = { ...nativeEvent, timestamp: now };
      hitsNewView(first);
      onTap(() => {
        noteEnd = watchFinger();
      })({ nativeEvent: first } as unknown as GestureResponderEvent);
      // The next message is typed, or the next record opened, while the last one is being saved.
      if (isRunning) does();
      noteEnd();
      if (!isRunning) does();
      expect(hitsNewView({ ...nativeEvent, timestamp: now + 700 })).toBe(false);
    },
  );

  test('can press a button that was disabled', () => {
    const early = { ...nativeEvent, timestamp: now };
    noteEarlyTap({ nativeEvent: early } as unknown as GestureResponderEvent);
    does();
    expect(hitsNewView({ ...nativeEvent, timestamp: now + 700 })).toBe(false);
  });
});

test('quick taps on a view that stays are all counted', () => {
  for (const after of [0, 150, 300]) {
    expect(hitsNewView({ pageX: 200, pageY: 500, timestamp: now + after })).toBe(false);
  }
});

test.each([
  ['the second half of a double tap', { after: 250, pageY: 505 }, 1],
  ['a third tap of an impatient finger', { after: 450, pageY: 505 }, 1],
  ['a later tap', { after: 500, pageY: 500 }, 2],
  ['a tap on the control beside it', { after: 250, pageY: 550 }, 2],
])('after a control was pressed, %s', (_, { after, pageY }, presses) => {
  const press = jest.fn();
  const tap = (time: number, y: number) => {
    const event = { nativeEvent: { pageX: 200, pageY: y, timestamp: now + time } };
    onTap(press)(event as GestureResponderEvent);
  };
  tap(0, 500);
  if (after > 250) tap(250, 500);
  tap(after, pageY);
  expect(press).toHaveBeenCalledTimes(presses);
});

test.each([
  ['a finger that taps on slowly deletes nothing more', 850, 500, 2, 1],
  ['one that strays by 4 mm deletes nothing more', 850, 524, 2, 1],
  ['one that has stopped deletes the next record', 1_100, 500, 2, 3],
  ['one that has tapped elsewhere deletes the next record', 850, 300, 2, 3],
  ['one that never stops deletes the next record in the end', 700, 500, 3, 2],
])('after a tap that came too soon after a deletion, %s', (_, gap, pageY, taps, deletions) => {
  jest.useFakeTimers();
  const remove = jest.fn(watchFinger);
  const tap = (timestamp: number) => {
    const nativeEvent = { pageX: 200, pageY: 500, timestamp };
    hitsNewView(nativeEvent);
    onButtonTap(remove)({ nativeEvent } as GestureResponderEvent);
  };
  tap(now);
  remove.mock.results[0]?.value();
  tap(now + 250);
  jest.runAllTimers();
  hitsNewView({ pageX: 200, pageY, timestamp: now + 300 });
  for (let n = 1; n <= taps; n++) tap(now + 300 + n * gap);
  expect(remove).toHaveBeenCalledTimes(deletions);
  jest.useRealTimers();
});

test('whoever taps through pages that load slowly loses no more than one tap to each', () => {
  const turn = jest.fn();
  const tap = (after: number, isLoading = false) => {
    const nativeEvent = { pageX: 200, pageY: 500, timestamp: now + after, changedTouches: [] };
    const event = { nativeEvent } as unknown as GestureResponderEvent;
    hitsNewView(nativeEvent);
    if (isLoading) noteEarlyTap(event);
    else onButtonTap(turn)(event);
  };
  tap(0);
  tap(700, true);
  tap(1_400);
  tap(2_100);
  expect(turn).toHaveBeenCalledTimes(2);
});

test.each([
  ['tapping on at a row whose deletion runs deletes nothing that has moved there', 500, 1],
  ['whoever has pressed something else meanwhile can press the same spot at once', 300, 2],
])('%s', (_, pageY, removals) => {
  jest.useFakeTimers();
  const remove = jest.fn(watchFinger);
  const tap = (after: number) => {
    const nativeEvent = { pageX: 200, pageY: 500, timestamp: now + after };
    hitsNewView(nativeEvent);
    onButtonTap(remove)({ nativeEvent } as GestureResponderEvent);
  };
  tap(0);
  const elsewhere = { pageX: 200, pageY, timestamp: now + 50 };
  onTap(() => {})({ nativeEvent: elsewhere } as GestureResponderEvent);
  noteRowsMoved();
  jest.advanceTimersByTime(600);
  tap(600);
  expect(remove).toHaveBeenCalledTimes(removals);
  remove.mock.results[0]?.value();
  jest.runAllTimers();
  tap(1_700);
  expect(remove).toHaveBeenCalledTimes(removals + 1);
  jest.useRealTimers();
});
