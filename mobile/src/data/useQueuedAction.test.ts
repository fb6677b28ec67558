import { act, renderHook, waitFor } from '@testing-library/react-native';
import { useAuthStore } from '@/session/authStore';
import { useQueuedAction } from './useQueuedAction';

it('drops the taps that still wait when the session changes', async () => {
  const run = jest.fn(async (_: string) =>
    useAuthStore.setState(({ sessionNumber }) => ({ sessionNumber: sessionNumber + 1 })),
  );
  const { result } = renderHook(() => useQueuedAction(run, { report: 'none' }));
  act(() => {
    result.current.mutate('first');
    result.current.mutate('second');
  });
  await waitFor(() => expect(result.current.isPending).toBe(false));
  expect(run.mock.calls).toEqual([['first']]);
});
