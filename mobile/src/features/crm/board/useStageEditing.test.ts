import { fakeBackend } from '@test/fakeBackend';
import { held } from '@test/held';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { refresh } from '@/lib/queryClient';
import { pipelinesQuery } from '../crmKeys';
import { useStageEditing } from './useStageEditing';

test('a new name is saved although another stage is being saved and a third one edited', async () => {
  const creation = held();
  const stages = ['Заявка', 'Договор'].map((id, orderIndex) => ({ id, name: id, orderIndex }));
  const calls = fakeBackend(async ({ method }) => {
    if (method === 'POST') await creation.until;
    return { body: method === 'GET' ? [{ id: 'sales', stages }] : {} };
  });
  const { result } = renderHookInApp(() => useStageEditing('sales'));
  const renames = (stageId: string) => {
    const rename = { kind: 'rename', stageId } as const;
    act(() => result.current.setPending(rename));
    return rename;
  };
  act(() => result.current.newStageForm.set({ name: 'Замер' }));
  act(() => result.current.addM.mutate());
  const rename = renames('Заявка');
  await waitFor(() => expect(result.current.renameForm.getValues().name).toBe('Заявка'));
  act(() => result.current.renameForm.set({ name: 'Вход' }));
  act(() => result.current.renameM.mutate(rename));
  renames('Договор');
  await creation.release();
  await waitFor(() => expect(calls.some(({ method }) => method === 'PATCH')).toBe(true));
  expect(calls.find(({ method }) => method === 'PATCH')?.body).toEqual({ name: 'Вход' });
});

test('a name that was left as it stood is not saved over a colleague’s', async () => {
  const stages = [{ id: 'a', name: 'Заявка', orderIndex: 0 }];
  const calls = fakeBackend(() => ({ body: [{ id: 'sales', stages }] }));
  const { result } = renderHookInApp(() => useStageEditing('sales'));
  const rename = { kind: 'rename', stageId: 'a' } as const;
  act(() => result.current.setPending(rename));
  await waitFor(() => expect(result.current.renameForm.isLoaded).toBe(true));
  act(() => result.current.renameM.mutate(rename));
  await waitFor(() => expect(result.current.pending).toBeNull());
  expect(calls.map(({ method }) => method)).not.toContain('PATCH');
});

test('nothing asks about a name whose stage a colleague has deleted', async () => {
  let stages = [{ id: 'a', name: 'Заявка', orderIndex: 0 }];
  fakeBackend(() => ({ body: [{ id: 'sales', stages }] }));
  const { result } = renderHookInApp(() => useStageEditing('sales'));
  act(() => result.current.setPending({ kind: 'rename', stageId: 'a' }));
  await waitFor(() => expect(result.current.renameForm.isLoaded).toBe(true));
  act(() => result.current.renameForm.set({ name: 'Вход' }));
  expect(result.current.renameForm.hasUnsent()).toBe(true);
  stages = [];
  await act(() => refresh(pipelinesQuery.queryKey));
  await waitFor(() => expect(result.current.renameForm.hasUnsent()).toBe(false));
});

test('a stage that has just got its first contact is not deleted without a target', async () => {
  const calls = fakeBackend(({ path }) => ({
    body: path === '/crm/contacts' ? [{ id: 'k', name: 'Ирина', stageId: 'a' }] : [],
  }));
  const { result } = renderHookInApp(() => useStageEditing('sales'));
  const removal = { kind: 'delete', stageId: 'a', targetId: 'b' } as const;
  const remove = (targetId?: string) =>
    act(() => result.current.deleteM.mutateAsync({ removal, targetId }).catch(() => {}));
  const deletions = () => calls.filter(({ method }) => method === 'DELETE').length;
  await remove();
  expect(deletions()).toBe(0);
  await remove('b');
  expect(deletions()).toBe(1);
});
