import { act, renderHook } from '@testing-library/react-native';
import { useRowRange } from './useRowRange';

const ROW = 100;
const ON_SCREEN = 8;
const layout = (height: number) => ({ x: 0, y: 0, width: 400, height });

function setUp() {
  const scrollTo = jest.fn();
  const { result, rerender } = renderHook(
    ({ count }: { count: number }) =>
      useRowRange({
        count,
        keyAt: String,
        horizontal: false,
        reserve: 500,
        placeOf: (row = 0) => row * ROW,
        scrollTo,
      }),
    { initialProps: { count: 200 } },
  );
  const laysOut = () =>
    act(() => {
      const { shown, on } = result.current;
      on.frame(layout(ON_SCREEN * ROW));
      for (let row = shown.from; row < shown.to; row++) on.row(String(row), layout(ROW));
      jest.runAllTimers();
    });
  laysOut();
  act(() => {
    result.current.scrollToRow(199);
    jest.runAllTimers();
  });
  return { result, rerender, scrollTo, laysOut };
}

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('the rows above the last one are there before the list scrolls to it', () => {
  const { result, scrollTo, laysOut } = setUp();
  expect(scrollTo).not.toHaveBeenCalled();
  expect(result.current.shown.from).toBeLessThanOrEqual(200 - ON_SCREEN);
  laysOut();
  expect(scrollTo).toHaveBeenCalledWith(199 * ROW, undefined);
});

test('a list stays filled when the row that it was to scroll to has gone', () => {
  const { result, rerender, scrollTo, laysOut } = setUp();
  rerender({ count: 50 });
  laysOut();
  expect(scrollTo).not.toHaveBeenCalled();
  expect(result.current.shown.from).toBe(0);
});

test('rows that come back after others have gone leave the screen filled', () => {
  const { result, rerender, laysOut } = setUp();
  laysOut();
  rerender({ count: 180 });
  const top = 180 - ON_SCREEN;
  act(() => result.current.on.scroll({ x: 0, y: top * ROW }));
  laysOut();
  rerender({ count: 190 });
  expect(result.current.shown.from).toBeLessThanOrEqual(top);
});
