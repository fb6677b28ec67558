import { fakeBackend } from '@test/fakeBackend';
import { held } from '@test/held';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { refresh } from '@/lib/queryClient';
import { structureQuery } from '../presentationKeys';
import { useStructure } from './useStructure';
import { useWizardBase } from './useWizardBase';

test('the old title, typed back during an approval, survives a read from before it', async () => {
  let title = 'Старый';
  let late: ReturnType<typeof held> | null = null;
  const approval = held();
  fakeBackend(async ({ method, path, body }) => {
    if (path.endsWith('/approve')) await approval.until;
    if (method === 'PATCH')
      title = (body as { slides: { title: string }[] }).slides[0]?.title ?? '';
    if (!path.endsWith('/structure')) return { body: { id: 'p', status: 'structure_review' } };
    const response = { body: { current: { slides: [{ id: 's', order: 1, title }] } } };
    const wait = method === 'GET' && late;
    late = null;
    if (wait) await wait.until;
    return response;
  });
  const { result } = renderHookInApp(() => useStructure(useWizardBase('p'), async () => {}));
  const shown = () => result.current.form.getValues()['title:s'];
  await waitFor(() => expect(shown()).toBe('Старый'));

  act(() => result.current.form.set({ 'title:s': 'Новый' }));
  const old = held();
  late = old;
  void refresh(structureQuery('p').queryKey);
  await waitFor(() => expect(late).toBeNull());
  // The save reads the slides too, and must not be the one that waits.
  act(() => result.current.approveM.mutate());
  await waitFor(() => expect(title).toBe('Новый'));
  await old.release();
  // Responses reach the screen with the next frame.
  await act(() => new Promise((resolve) => setTimeout(resolve, 50)));
  act(() => result.current.form.set({ 'title:s': 'Старый' }));
  await approval.release();
  await waitFor(() => expect(result.current.approveM.isPending).toBe(false));
  await act(() => result.current.saveM.mutateAsync());
  expect(title).toBe('Старый');
});

test('a typed title counts as unsaved while the value of a conflict is being saved', async () => {
  const choice = held();
  fakeBackend(async ({ path }) => {
    if (path.endsWith('/resolve')) await choice.until;
    if (!path.endsWith('/structure')) return { body: { id: 'p', status: 'structure_review' } };
    return { body: { current: { slides: [{ id: 's', order: 1, title: 'Старый' }] } } };
  });
  const { result } = renderHookInApp(() => useStructure(useWizardBase('p'), async () => {}));
  await waitFor(() => expect(result.current.form.isLoaded).toBe(true));
  act(() => result.current.form.set({ 'title:s': 'Новый' }));
  act(() => result.current.resolveM.mutate({ conflictId: 'c', chosenValue: '10 недель' }));
  expect(result.current.form.hasUnsent()).toBe(true);
  await choice.release();
});

test.each(['title', 'mainIdea'])(
  'a colleague’s %s of a slide is not replaced unseen',
  async (name) => {
    const slide = { id: 's', order: 1, [name]: 'Прежняя' };
    const calls = fakeBackend(({ path }) => ({
      body: path.endsWith('/structure')
        ? { current: { slides: [slide] } }
        : { id: 'p', status: 'structure_review' },
    }));
    const { result } = renderHookInApp(() => useStructure(useWizardBase('p'), async () => {}));
    await waitFor(() => expect(result.current.form.isLoaded).toBe(true));
    act(() => result.current.form.set({ [`${name}:s`]: 'Моя' }));
    slide[name] = 'Её';
    await act(() => expect(result.current.saveM.mutateAsync()).rejects.toThrow('«Её»'));
    expect(calls.every(({ method }) => method === 'GET')).toBe(true);
    await act(() => result.current.saveM.mutateAsync());
    const sent = calls.find(({ method }) => method === 'PATCH')?.body;
    expect(sent).toMatchObject({ slides: [{ [name]: 'Моя' }] });
  },
);
