import { fakeBackend } from '@test/fakeBackend';
import { held } from '@test/held';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { refresh } from '@/lib/queryClient';
import { trainingKeys } from './trainingKeys';
import { useTrainingAdmin } from './useTrainingAdmin';

it('brings a material that failed after the screen was left back in its own section', async () => {
  const save = held();
  fakeBackend(async ({ method, path }) => {
    if (method === 'GET')
      return { body: path.endsWith('/sections') ? [{ id: 'a' }, { id: 'b' }] : [] };
    await save.until;
    return { status: 500 };
  });
  const first = renderHookInApp(() => useTrainingAdmin(true));
  await waitFor(() => expect(first.result.current.shelf.sectionId).toBe('a'));
  act(() => first.result.current.shelf.chooseSection('b'));
  act(() => first.result.current.materialForm.set({ title: 'Вводный инструктаж' }));
  act(() => first.result.current.addMaterialM.mutate());
  first.unmount();
  await save.release();

  const { result } = renderHookInApp(() => useTrainingAdmin(true));
  await waitFor(() => expect(result.current.shelf.sections.items).toHaveLength(2));
  expect(result.current.materialForm.getValues().title).toBe('Вводный инструктаж');
  expect(result.current.shelf.sectionId).toBe('b');
});

it.each([
  { status: 500, shown: 'a' },
  { status: 200, shown: 'b' },
])('a section chosen while a material is added, answered $status', async ({ status, shown }) => {
  const save = held();
  const calls = fakeBackend(async ({ method, path }) => {
    if (method === 'GET')
      return { body: path.endsWith('/sections') ? [{ id: 'a' }, { id: 'b' }] : [] };
    await save.until;
    return { status, body: { id: 'm' } };
  });
  const { result } = renderHookInApp(() => useTrainingAdmin(true));
  await waitFor(() => expect(result.current.shelf.sectionId).toBe('a'));
  act(() => result.current.materialForm.set({ title: 'Вводный инструктаж' }));
  act(() => result.current.addMaterialM.mutate());
  act(() => result.current.shelf.chooseSection('b'));
  await save.release();
  await waitFor(() => expect(result.current.addMaterialM.isPending).toBe(false));
  expect(calls.find(({ method }) => method === 'POST')?.path).toBe(
    '/training/sections/a/materials',
  );
  expect(result.current.shelf.sectionId).toBe(shown);
});

it.each(['a', 'b'])('shows no other section in place of a deleted one: %s', async (deleted) => {
  let sections = [{ id: 'a' }, { id: 'b' }, { id: 'c' }];
  fakeBackend(({ path }) => ({ body: path.endsWith('/sections') ? sections : [] }));
  const { result } = renderHookInApp(() => useTrainingAdmin(true));
  const shelf = () => result.current.shelf;
  await waitFor(() => expect(shelf().sectionId).toBe('a'));
  if (deleted === 'b') act(() => shelf().chooseSection('b'));
  sections = sections.filter(({ id }) => id !== deleted);
  await act(() => refresh(trainingKeys.all));
  await waitFor(() => expect(shelf().sections.items).toHaveLength(2));
  expect(shelf().sectionId).toBe('');
  act(() => shelf().chooseSection('c'));
  expect(shelf().sectionId).toBe('c');
});
