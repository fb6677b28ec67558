import { fakeBackend } from '@test/fakeBackend';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { useAlerts } from '@/toast/systemAlert';
import { useAcknowledgement } from './useProfileForms';

it('does not confirm an instruction a second time unasked after a lost response', async () => {
  const calls = fakeBackend(() => {
    throw new Error('lost');
  });
  const first = await renderHookInApp(useAcknowledgement);
  await act(async () => first.result.current.ackForm.set({ documentId: 'rules' }));
  await act(async () => first.result.current.acknowledge());
  await waitFor(() => expect(first.result.current.acknowledgeM.isPending).toBe(false));
  first.unmount();
  const { result } = await renderHookInApp(useAcknowledgement);
  await act(async () => result.current.acknowledge());
  expect(useAlerts.getState().alerts.at(-1)).toMatchObject({ title: 'Подтвердить ещё раз?' });
  expect(calls.filter(({ method }) => method === 'POST')).toHaveLength(1);
});
