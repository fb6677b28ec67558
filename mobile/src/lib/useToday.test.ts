import { act, renderHook } from '@testing-library/react-native';
import { useToday } from './useToday';

test('a new day begins on an open screen too', () => {
  jest.useFakeTimers({ now: new Date('2026-05-14T23:59:30') });
  const { result, unmount } = renderHook(useToday);
  expect(result.current).toBe('2026-05-14');
  act(() => jest.advanceTimersByTime(60_000));
  expect(result.current).toBe('2026-05-15');
  unmount();
  expect(jest.getTimerCount()).toBe(0);
  jest.useRealTimers();
});
