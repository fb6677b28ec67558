import { AppState } from 'react-native';
import { openingQuery, queryClient } from './queryClient';

const { currentState } = AppState;

beforeEach(() => {
  jest.useFakeTimers();
});
afterEach(() => {
  queryClient.clear();
  AppState.currentState = currentState;
  jest.useRealTimers();
});

test.each([
  ['nothing can be shown yet', undefined, 'active', true],
  ['an earlier answer is being painted', 'old', 'active', false],
  ['the app is in the background, where no frame comes', 'old', 'background', true],
] as const)('an opening query when %s', async (_, known, state, isAtOnce) => {
  AppState.currentState = state;
  queryClient.setQueryData(['rows'], known);
  const ask = jest.fn(async () => 'new');
  const answer = openingQuery(['rows'], ask).queryFn();
  await Promise.resolve();
  expect(ask).toHaveBeenCalledTimes(isAtOnce ? 1 : 0);
  await jest.advanceTimersByTimeAsync(50);
  expect(await answer).toBe('new');
});
