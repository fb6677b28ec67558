import { fakeBackend } from '@test/fakeBackend';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { useAlerts } from '@/toast/systemAlert';
import { useAcknowledgement } from './useProfileForms';

it('does not confirm an instruction a second time unasked after a lost response', async () => {
  const confirmed: unknown[] = [];
  fakeBackend(({ method, body }) => {
    if (method !== 'POST') return { body: [] };
    confirmed.push((body as { documentId: string }).documentId);
    if (confirmed.length === 1) throw new Error('lost');
    return {};
  });
  const confirm = async (documentId: string) => {
    const { result, unmount } = await renderHookInApp(useAcknowledgement);
    await act(async () => result.current.ackForm.set({ documentId }));
    await act(async () => result.current.acknowledge());
    await waitFor(() => expect(result.current.acknowledgeM.isPending).toBe(false));
    unmount();
  };
  await confirm('rules');
  await confirm('safety');
  await confirm('rules');
  expect(useAlerts.getState().alerts.at(-1)).toMatchObject({ title: 'Подтвердить ещё раз?' });
  expect(confirmed).toEqual(['rules', 'safety']);
});
