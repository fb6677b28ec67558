import { fakeBackend } from '@test/fakeBackend';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { useAuthProfile } from '@/session/useAuthProfile';
import { useAlerts } from '@/toast/systemAlert';
import { useAcknowledgement, useNameEditor } from './useProfileForms';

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

it('saves the name once the profile has been read again after a lost response', async () => {
  let name = 'Анна';
  let isOnline = true;
  fakeBackend(({ method, body }) => {
    if (method === 'PATCH') {
      name = (body as { name: string }).name;
      isOnline = false;
    }
    if (!isOnline) throw new Error('lost');
    return { body: { user: { id: 'u', name } } };
  });
  const { result } = await renderHookInApp(() => useNameEditor(useAuthProfile().profile));
  const lastAlert = () => useAlerts.getState().alerts.at(-1)?.text;
  const save = async () => {
    await act(async () => result.current.saveNameM.mutate());
    await waitFor(() => expect(result.current.saveNameM.isPending).toBe(false), { timeout: 5000 });
  };
  await waitFor(() => expect(result.current.nameForm.getValues().name).toBe('Анна'));
  await act(async () => result.current.nameForm.set({ name: 'Аня' }));
  await save();
  await act(async () => result.current.stopEditing());
  await save();
  expect(lastAlert()).toContain('могло выполниться');
  isOnline = true;
  await waitFor(() => expect(result.current.nameForm.getValues().name).toBe('Аня'), {
    timeout: 5000,
  });
  await save();
  expect(lastAlert()).toBe('Имя сохранено');
});
