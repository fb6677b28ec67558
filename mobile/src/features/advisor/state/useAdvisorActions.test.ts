import { fakeBackend } from '@test/fakeBackend';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { useAdvisorActions } from './useAdvisorActions';
import { useAdvisorDialogs } from './useAdvisorDialogs';

test('a confirmed action is no longer offered, even if the refetch has failed', async () => {
  const actions = ['task', 'deal'].map((id) => ({ id, kind: 'mutation' }));
  const messages = ['m1', 'm2'].map((id) => ({ id, role: 'assistant', payload: { actions } }));
  let isConfirmed = false;
  fakeBackend(({ method, path }) => {
    if (method === 'POST') isConfirmed = true;
    else if (isConfirmed) return { status: 500 };
    return { body: { items: path.includes('/messages') ? messages : [{ id: 'd' }] } };
  });
  const { result } = renderHookInApp(() => {
    const dialogs = useAdvisorDialogs(true);
    return { ...dialogs, ...useAdvisorActions(dialogs, true, jest.fn()) };
  });
  await waitFor(() => expect(result.current.messages).toHaveLength(2));
  await act(() => result.current.confirmM.mutateAsync({ messageId: 'm1', actionId: 'task' }));
  await waitFor(() => expect(result.current.messagesQ.isError).toBe(true));
  expect(result.current.messages.map(({ payload }) => payload?.actions)).toEqual([
    [actions[1]],
    actions,
  ]);
});
