import { fakeBackend } from '@test/fakeBackend';
import { queryClient } from '@/lib/queryClient';
import { useAuthStore } from '@/session/authStore';
import { refetchAfterSync } from './refetchAfterSync';

const KEYS = [['moneyOperations'], ['integration']];
const areStale = () => KEYS.map((key) => queryClient.getQueryState(key)?.isInvalidated);

beforeEach(() => {
  jest.useFakeTimers();
  for (const key of KEYS) queryClient.setQueryData(key, []);
});
afterEach(() => jest.useRealTimers());

it.each([
  ['sber', 'sber_openapi_sync', 'succeeded'],
  ['onec', 'onec_commerceml', 'failed'],
  ['moysklad', 'any_other_code', 'succeeded'],
] as const)('refetches once the %s run (%s) has %s, not before', async (source, provider, end) => {
  const statuses = ['queued', 'unreachable', 'running', end];
  const calls = fakeBackend(() => {
    const status = statuses.shift();
    if (status === 'unreachable') return { status: 500, body: {} };
    const other = { provider: 'dry_run', status: 'succeeded' };
    return { body: [other, { provider, status }] };
  });
  void refetchAfterSync(source, ['operation'], ['integration']);
  await jest.advanceTimersByTimeAsync(12_000);
  expect(areStale()).toEqual([false, false]);
  await jest.advanceTimersByTimeAsync(60_000);
  expect(areStale()).toEqual([true, true]);
  expect(calls).toHaveLength(4);
});

it('watches a source once, however often its sync was queued', async () => {
  const calls = fakeBackend(() => ({ body: [] }));
  void refetchAfterSync('sber', ['operation'], ['integration']);
  void refetchAfterSync('sber', ['operation'], ['integration']);
  await jest.advanceTimersByTimeAsync(60_000);
  expect(calls).toHaveLength(1);
  expect(areStale()).toEqual([true, true]);
});

it('stops watching when the session ends', async () => {
  const calls = fakeBackend(() => ({ body: [] }));
  void refetchAfterSync('sber', ['operation'], ['integration']);
  useAuthStore.setState(({ sessionNumber }) => ({ sessionNumber: sessionNumber + 1 }));
  await jest.advanceTimersByTimeAsync(60_000);
  expect(calls).toEqual([]);
});
