import { fakeBackend } from '@test/fakeBackend';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { usePresentationWizard } from './usePresentationWizard';

const slide = (id: string, order: number) => ({ id, order, title: id, mainIdea: '', hint: 'kept' });

function open(status: string, failing: string[] = []) {
  const server = { status, slides: [slide('a', 1), slide('b', 2)], failing };
  const calls = fakeBackend(({ method, path }) => {
    const route = `${method} ${path.replace('/presentations/p', '')}`.trim();
    if (server.failing.includes(route)) return { status: 500 };
    if (route === 'GET /structure') return { body: { current: { slides: server.slides } } };
    if (route === 'GET /generate/jobs/latest') {
      server.status = 'ready';
      return { body: { status: 'succeeded' } };
    }
    return { body: { id: 'p', title: 'Дом', status: server.status, brand: { logo: 'x' } } };
  });
  const { result } = renderHookInApp(() =>
    usePresentationWizard({ presentationId: 'p', canWrite: true, onDuplicated: () => {} }),
  );
  const writes = () => calls.filter(({ method }) => method !== 'GET');
  return { server, result, writes };
}

async function openStructure() {
  const opened = open('structure_review');
  await waitFor(() => expect(opened.result.current.structure.form.isLoaded).toBe(true));
  return { ...opened, structure: () => opened.result.current.structure };
}

const settle = (run: () => Promise<unknown>) => act(() => run().catch(() => {}));

test('nothing is saved or started before the record has loaded', async () => {
  const { result, writes } = open('draft', ['GET']);
  await settle(() => result.current.brief.saveM.mutateAsync('next'));
  await settle(() => result.current.design.saveM.mutateAsync());
  await settle(() => result.current.links.saveM.mutateAsync());
  await settle(() => result.current.generation.startM.mutateAsync());
  expect(writes()).toEqual([]);
  expect(result.current.message).toEqual({ text: 'Данные ещё не загружены', isFailure: true });
});

test('saving the design keeps the other brand settings and an unsaved brief', async () => {
  const { result, writes } = open('design');
  await waitFor(() => expect(result.current.step).toBe(4));
  act(() => result.current.brief.form.set({ goal: 'Не сохранено' }));
  act(() => result.current.design.form.set({ designThemeId: 'dark' }));
  await settle(() => result.current.design.saveM.mutateAsync());
  expect(writes()[0]?.body).toEqual({ designThemeId: 'dark', brand: { logo: 'x', mood: null } });
  expect(result.current.brief.form.getValues().goal).toBe('Не сохранено');
});

test('approving an unchanged structure sends no save', async () => {
  const { structure, writes } = await openStructure();
  await settle(() => structure().approveM.mutateAsync());
  expect(writes()).toMatchObject([{ path: '/presentations/p/structure/approve' }]);
});

test('a failed save stops the approval and keeps the edits', async () => {
  const { server, structure, writes } = await openStructure();
  server.failing = ['PATCH /structure'];
  act(() => structure().form.set({ 'title:a': 'Новый' }));
  await settle(() => structure().approveM.mutateAsync());
  expect(writes()).toMatchObject([{ method: 'PATCH' }]);
  expect(structure().form.getValues()['title:a']).toBe('Новый');
});

test('edits survive a settled conflict and are approved with what it changed', async () => {
  const { server, structure, writes } = await openStructure();
  act(() => structure().form.set({ 'title:a': 'Новый', slideIds: ['b', 'a'] }));
  server.slides = [slide('a', 1), { ...slide('b', 2), mainIdea: '8 недель' }];
  await settle(() => structure().resolveM.mutateAsync({ conflictId: 'c', chosenValue: '8' }));
  await waitFor(() => expect(structure().storedSlides).toEqual(server.slides));
  await settle(() => structure().approveM.mutateAsync());
  expect(writes()[1]?.body).toEqual({
    slides: [
      { ...slide('b', 1), mainIdea: '8 недель' },
      { ...slide('a', 2), title: 'Новый' },
    ],
  });
  expect(writes()[2]?.path).toBe('/presentations/p/structure/approve');
});

test('a save after a failed refetch does not undo a settled conflict', async () => {
  const { server, structure, writes } = await openStructure();
  server.slides = [slide('a', 1), { ...slide('b', 2), mainIdea: '8 недель' }];
  server.failing = ['GET /structure'];
  await settle(() => structure().resolveM.mutateAsync({ conflictId: 'c', chosenValue: '8' }));
  await waitFor(() => expect(structure().structureQ.isError).toBe(true));
  server.failing = [];
  act(() => structure().form.set({ 'title:a': 'Новый' }));
  await settle(() => structure().saveM.mutateAsync());
  expect(writes()[1]?.body).toEqual({
    slides: [{ ...slide('a', 1), title: 'Новый' }, server.slides[1]],
  });
});

test('reverting drops the edits even when the stored structure is the same', async () => {
  const { structure } = await openStructure();
  act(() => structure().form.set({ 'title:a': 'Новый' }));
  await settle(() => structure().revertM.mutateAsync());
  await waitFor(() => expect(structure().form.getValues()['title:a']).toBe('a'));
});

test('a job that ended before its first poll refetches the record', async () => {
  const { result } = open('generating');
  await waitFor(() => expect(result.current.result.statusReady).toBe(true));
  expect(result.current.step).toBe(5);
});

test('a wizard reopened after failed refetches shows what was saved', async () => {
  const { server, result } = open('design');
  await waitFor(() => expect(result.current.step).toBe(4));
  server.failing = ['GET'];
  act(() => {
    result.current.brief.form.set({ title: ' ', goal: 'Подписать' });
    result.current.design.form.set({ designThemeId: 'dark' });
    result.current.links.form.set({ taskId: 't' });
  });
  await settle(() => result.current.brief.saveM.mutateAsync('stay'));
  await settle(() => result.current.design.saveM.mutateAsync());
  await settle(() => result.current.links.saveM.mutateAsync());

  const { brief, design, links } = open('design', ['GET']).result.current;
  expect(brief.form.getValues()).toMatchObject({ title: 'Дом', goal: 'Подписать' });
  expect(design.form.getValues().designThemeId).toBe('dark');
  expect(links.form.getValues().taskId).toBe('t');
});
