import { fakeBackend } from '@test/fakeBackend';
import { held } from '@test/held';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { useStageEditing } from './useStageEditing';

test('a new name is saved although another stage is being saved and a third one edited', async () => {
  const creation = held();
  const calls = fakeBackend(async ({ method }) => {
    if (method === 'POST') await creation.until;
    return {};
  });
  const { result } = renderHookInApp(() => useStageEditing('sales'));
  const renames = (id: string) => {
    const rename = { kind: 'rename', stage: { id, name: id, orderIndex: 0 } } as const;
    act(() => result.current.setPending(rename));
    return rename;
  };
  act(() => result.current.newStageForm.set({ name: 'Замер' }));
  act(() => result.current.addM.mutate());
  const rename = renames('Заявка');
  act(() => result.current.renameForm.set({ name: 'Вход' }));
  act(() => result.current.renameM.mutate(rename));
  renames('Договор');
  await creation.release();
  await waitFor(() => expect(calls.some(({ method }) => method === 'PATCH')).toBe(true));
  expect(calls.find(({ method }) => method === 'PATCH')?.body).toEqual({ name: 'Вход' });
});
