import { fakeBackend } from '@test/fakeBackend';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { useFormReady } from '@/data/useRecordForm';
import { useTemplateCatalog } from './useTemplateCatalog';

test('the open template is not requested again after its deletion', async () => {
  const calls = fakeBackend(() => ({ body: { id: 't', name: 'Договор', type: 'contract' } }));
  const { result } = renderHookInApp(useTemplateCatalog);
  act(() => result.current.beginTemplateCatalogEdit('t'));
  await waitFor(() => expect(result.current.templateForm.isLoaded).toBe(true));
  await act(() => result.current.deleteTemplateCatalogM.mutateAsync('t'));
  expect(result.current.templateEditingId).toBeNull();
  expect(calls.map(({ method }) => method)).toEqual(['GET', 'DELETE']);
});

test("a text replaces a colleague's only once the user knows of it", async () => {
  const server = { id: 't', name: 'Договор', type: 'contract', contentOrFileRef: 'первый' };
  fakeBackend(({ method, body }) => {
    if (method === 'PATCH') Object.assign(server, body);
    return { body: { ...server } };
  });
  const { result } = renderHookInApp(useTemplateCatalog);
  const save = () =>
    act(() => result.current.saveTemplateCatalogM.mutateAsync().catch(() => undefined));
  act(() => result.current.beginTemplateCatalogEdit('t'));
  await waitFor(() => expect(result.current.templateForm.isLoaded).toBe(true));

  act(() => result.current.templateForm.set({ content: 'мой' }));
  Object.assign(server, { name: 'Подряд', contentOrFileRef: 'чужой' });
  await save();
  expect(server.contentOrFileRef).toBe('чужой');
  expect(result.current.saveTemplateCatalogM.error).toMatch(/^Кто-то уже изменил текст/);
  await save();
  expect(server).toMatchObject({ name: 'Подряд', contentOrFileRef: 'мой' });
});

test('a text that a save without a response has stored is not asked about', async () => {
  const server = { id: 't', name: 'Договор', type: 'contract', contentOrFileRef: 'первый' };
  fakeBackend(({ method, body }) => {
    if (method !== 'PATCH') return { body: { ...server } };
    Object.assign(server, body);
    return { status: 504 };
  });
  const { result } = renderHookInApp(useTemplateCatalog);
  act(() => result.current.beginTemplateCatalogEdit('t'));
  await waitFor(() => expect(result.current.templateForm.isLoaded).toBe(true));
  act(() => result.current.templateForm.set({ content: 'мой' }));
  await act(() => result.current.saveTemplateCatalogM.mutateAsync().catch(() => undefined));
  await waitFor(() => expect(result.current.templateForm.hasUnsent()).toBe(false));
});

test('after a save no new template can be created before something is chosen or typed', async () => {
  fakeBackend(() => ({ body: { id: 't', name: 'Акт', type: 'act', contentOrFileRef: 'Текст' } }));
  const { result } = renderHookInApp(() => {
    const catalog = useTemplateCatalog();
    return { ...catalog, isReady: useFormReady(catalog.templateForm) };
  });
  expect(result.current.isReady).toBe(true);
  act(() => result.current.beginTemplateCatalogEdit('t'));
  await waitFor(() => expect(result.current.templateForm.isLoaded).toBe(true));
  await act(() => result.current.saveTemplateCatalogM.mutateAsync());
  expect(result.current).toMatchObject({ templateEditingId: null, isReady: false });
  act(() => result.current.templateForm.set({ name: 'Счёт' }));
  expect(result.current.isReady).toBe(true);
});

test('«Новый шаблон» leads back from another template to the half-typed one', async () => {
  fakeBackend(() => ({ body: { id: 't', name: 'Акт', type: 'act', contentOrFileRef: 'Текст' } }));
  const { result } = renderHookInApp(useTemplateCatalog);
  act(() => result.current.templateForm.set({ name: 'Счёт' }));
  act(() => result.current.beginTemplateCatalogEdit('t'));
  await waitFor(() => expect(result.current.templateForm.isLoaded).toBe(true));
  act(() => result.current.beginTemplateCatalogEdit(null));
  expect(result.current.templateForm.getValues().name).toBe('Счёт');
});

test('a save without a response requests no other template once its own is left', async () => {
  let answer = () => {};
  const answered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  const calls = fakeBackend(async ({ method }) => {
    if (method !== 'PATCH') return { body: { id: 't', name: 'Акт', contentOrFileRef: 'Текст' } };
    await answered;
    return { status: 504 };
  });
  const { result } = renderHookInApp(useTemplateCatalog);
  act(() => result.current.beginTemplateCatalogEdit('t'));
  await waitFor(() => expect(result.current.templateForm.isLoaded).toBe(true));
  act(() => result.current.templateForm.set({ content: 'мой' }));
  let saved = Promise.resolve();
  act(() => {
    saved = result.current.saveTemplateCatalogM.mutateAsync().catch(() => undefined);
  });
  await waitFor(() => expect(calls.at(-1)?.method).toBe('PATCH'));
  act(() => result.current.beginTemplateCatalogEdit(null));
  answer();
  await act(() => saved);
  expect(calls.filter(({ path }) => path.endsWith('/templates/'))).toEqual([]);
});
