import { forgetFrames, isMissed, keepFrames, keepFramesOfSlide, takesTaps } from './framesBefore';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/** A button 40 points high. */
function show(top: number) {
  const view = { top, parentElement: null, getBoundingClientRect };
  return { view, hide: takesTaps(view) };
}
function getBoundingClientRect(this: { top: number }) {
  return { left: 0, right: 400, top: this.top, bottom: this.top + 40 };
}
const wait = (ms: number) => jest.advanceTimersByTime(ms);

/** Two buttons, one below the other. A tap at 120 then hits the second. */
function slideUp(keep = keepFrames) {
  const [first, second] = [show(100), show(160)];
  keep();
  first.hide();
  second.view.top = 100;
  const isTapMissed = () =>
    isMissed({ pageX: 50, pageY: 120, target: { parentElement: second.view } });
  return { ...second, isTapMissed };
}

test('a tap is not for what has just slid under the finger', () => {
  const { isTapMissed, hide } = slideUp();
  expect(isTapMissed()).toBe(true);
  wait(350);
  expect(isTapMissed()).toBe(true);
  wait(50);
  expect(isTapMissed()).toBe(false);
  hide();
});

test.each<[string, () => void, boolean]>([
  ['while it still slides', () => wait(500), true],
  ['after it has slid', () => wait(600), false],
  ['after the user has scrolled', forgetFrames, false],
])('a finger on what slides slowly, %s', (_, act, isWrong) => {
  const { isTapMissed, hide } = slideUp(() => keepFramesOfSlide(220));
  keepFrames();
  act();
  expect(isTapMissed()).toBe(isWrong);
  hide();
  wait(1_000);
});

test('a button that has only moved a little takes the tap', () => {
  const { view, hide } = show(160);
  const other = show(100);
  keepFrames();
  view.top = 150;
  expect(isMissed({ pageX: 50, pageY: 180, target: view })).toBe(false);
  hide();
  other.hide();
  wait(1_000);
});

test('a tap is not for what lay behind a dialog that has closed', () => {
  const [behind, dialog] = [show(100), show(100)];
  keepFrames();
  const isTapMissed = () => isMissed({ pageX: 50, pageY: 120, target: behind.view });
  expect(isTapMissed()).toBe(false);
  dialog.hide();
  expect(isTapMissed()).toBe(true);
  behind.hide();
  wait(1_000);
});

test('what appears takes a tap at once, unless something else lay there', () => {
  const other = show(100);
  keepFrames();
  for (const [top, isWrong] of [
    [300, false],
    [110, true],
  ] as const) {
    const { view, hide } = show(top);
    expect(isMissed({ pageX: 50, pageY: top + 10, target: view })).toBe(isWrong);
    hide();
  }
  other.hide();
  wait(1_000);
});
