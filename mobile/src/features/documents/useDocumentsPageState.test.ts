import { fakeBackend } from '@test/fakeBackend';
import { held } from '@test/held';
import { recordToasts } from '@test/recordToasts';
import { renderHookInApp } from '@test/render';
import { act, screen, waitFor } from '@testing-library/react-native';
import { queryClient, refresh } from '@/lib/queryClient';
import { useAlerts } from '@/toast/systemAlert';
import { documentQuery } from './documentKeys';
import { useDocumentsPageState } from './useDocumentsPageState';

const PROFILE = {
  user: { id: 'me' },
  currentCompanyId: 'co',
  companies: [{ id: 'co', roleInCompany: 'owner' }],
};

/**
 * One stored document. A request in `failing` is refused, one in `lost` gets no response, and one in
 * `held` waits for its promise.
 */
async function openPage() {
  const server = {
    document: {
      id: 'd',
      title: 'Договор',
      type: 'contract',
      payload: { content: 'первый', source: 'plan' },
    },
    counterparty: { id: 'c', name: 'Юг', type: 'client', bankDetails: { bik: 'старый' } },
    failing: new Set<string>(),
    lost: new Set<string>(),
    held: new Map<string, Promise<void>>(),
  };
  const calls = fakeBackend(async ({ method, path, body }) => {
    const request = `${method} ${path}`;
    await server.held.get(request);
    if (server.failing.has(request)) return { status: 500, body: { message: 'Сбой' } };
    if (server.lost.has(request)) return { status: 504 };
    if (path.includes('profile') && method === 'GET' && !path.includes('employee'))
      return { body: PROFILE };
    if (request === 'PATCH /documents/d') Object.assign(server.document, body);
    if (path.endsWith('/generate-ai-content')) server.document.payload.content = 'от AI';
    if (path === '/documents/d' || request === 'POST /documents') return { body: server.document };
    if (request === 'POST /money/counterparties') return { body: { id: 'new' } };
    if (path.startsWith('/money/counterparties/')) return { body: server.counterparty };
    if (path.startsWith('/money/counterparties')) return { body: [server.counterparty] };
    if (path.startsWith('/documents/templates/'))
      return { body: { name: path.at(-1), content: path } };
    return { body: [] };
  });
  const { result, unmount } = await renderHookInApp(() => useDocumentsPageState());
  await waitFor(() => expect(result.current.isManagerOrAbove).toBe(true));
  const hold = (request: string) => {
    const { until, release } = held();
    server.held.set(request, until);
    return release;
  };
  const sent = (method: string) => calls.filter((call) => call.method === method);
  return { result, unmount, server, hold, sent };
}

type Page = Awaited<ReturnType<typeof openPage>>;

async function openEditor({ result }: Page) {
  await act(async () => result.current.openEditDoc({ id: 'd' }));
  await waitFor(() => expect(result.current.editForm.isLoaded).toBe(true));
}

test('the editor saves nothing until a response of this opening has arrived', async () => {
  const page = await openPage();
  const { result, server, hold, sent } = page;
  await openEditor(page);
  await act(async () => result.current.closeEditDoc('d'));

  server.document.payload.content = 'второй';
  const release = hold('GET /documents/d');
  await act(async () => result.current.openEditDoc({ id: 'd', payload: { content: 'первый' } }));
  await act(async () => result.current.saveDocM.mutate());
  await release();
  await waitFor(() => expect(result.current.editForm.getValues().content).toBe('второй'));
  expect(sent('PATCH')).toEqual([]);
});

test('old text never returns over a generated one, even when that fails to load', async () => {
  const page = await openPage();
  const { result, server, hold } = page;
  await openEditor(page);
  await act(async () =>
    result.current.editForm.set({ title: 'Новое название', content: 'старый' }),
  );

  const release = hold('POST /documents/d/generate-ai-content');
  await act(async () => result.current.generateAiM.mutate());
  server.failing.add('GET /documents/d');
  await release();
  await waitFor(() => expect(result.current.editForm.isLoaded).toBe(false));

  server.failing.clear();
  await act(() => result.current.documentDetailQ.refetch());
  await waitFor(() => expect(result.current.editForm.isLoaded).toBe(true));
  await act(() => result.current.saveDocM.mutateAsync());
  expect(server.document).toMatchObject({
    title: 'Новое название',
    payload: { content: 'от AI', source: 'plan' },
  });
});

test('a title can be typed while a generated text is being loaded', async () => {
  const page = await openPage();
  const { result, hold } = page;
  await openEditor(page);
  const releaseText = hold('POST /documents/d/generate-ai-content');
  await act(async () => result.current.generateAiM.mutate());
  const releaseDocument = hold('GET /documents/d');
  await releaseText();
  expect(result.current.editForm.isLoaded).toBe(true);
  expect(result.current.isRewriting).toBe(true);
  await releaseDocument();
  await waitFor(() => expect(result.current.isRewriting).toBe(false));
  expect(result.current.editForm.getValues().content).toBe('от AI');
});

test('a text that a colleague has written meanwhile is not replaced by a generated one', async () => {
  const page = await openPage();
  const { result, server, sent } = page;
  await openEditor(page);
  server.document.payload.content = 'второй';
  await act(async () => result.current.generateAiM.mutate());
  await waitFor(() => expect(result.current.editForm.getValues().content).toBe('второй'));
  expect(sent('POST')).toEqual([]);
});

test('a generation saves the typed title, but not unseen over a colleague’s', async () => {
  const page = await openPage();
  const toasts = recordToasts();
  const { result, server, hold, sent } = page;
  const generate = () => act(async () => result.current.generateAiM.mutate());
  const type = (title: string) => act(async () => result.current.editForm.set({ title }));
  await openEditor(page);
  await type('Мой');
  server.document.title = 'Чужой';
  await generate();
  expect(toasts.join()).toContain('изменил название документа: «Чужой»');
  expect(sent('POST')).toEqual([]);
  await generate();
  await waitFor(() => expect(result.current.editForm.getValues().content).toBe('от AI'));
  expect(server.document.title).toBe('Мой');

  // What was stored without a response is the user's own.
  await type('Новый');
  server.lost.add('PATCH /documents/d');
  const release = hold('PATCH /documents/d');
  await generate();
  await release();
  server.document.title = 'Новый';
  server.lost.clear();
  await type('Новее');
  await act(() => result.current.saveDocM.mutateAsync());
  expect(server.document.title).toBe('Новее');
});

test("a save sends what was changed, and leaves a colleague's text and links alone", async () => {
  const page = await openPage();
  const { result, server, sent } = page;
  await openEditor(page);
  Object.assign(server.document, { title: 'Аренда', counterpartyId: 'c' });
  server.document.payload.content = 'второй';

  await act(async () => result.current.editForm.set({ status: 'review' }));
  await act(() => result.current.saveDocM.mutateAsync());
  await act(async () => result.current.editForm.set({ projectId: 'p' }));
  await act(() => result.current.saveDocM.mutateAsync());
  expect(sent('PATCH').map(({ body }) => body)).toEqual([{ status: 'review' }, { projectId: 'p' }]);
});

test("a text or status replaces a colleague's only once the user knows of it", async () => {
  const page = await openPage();
  const { result, server } = page;
  const save = () => act(() => result.current.saveDocM.mutateAsync().catch(() => {}));
  const type = (content: string) => act(async () => result.current.editForm.set({ content }));
  await openEditor(page);
  await type('мой');
  await save();
  expect(server.document.payload.content).toBe('мой');

  await type('мой, дальше');
  server.document.payload = { ...server.document.payload, content: 'чужой' };
  // What the user types stands on the old text, whatever is refetched meanwhile.
  await act(() => result.current.documentDetailQ.refetch());
  await save();
  expect(server.document.payload.content).toBe('чужой');
  expect(result.current.saveDocM.error).toMatch(/^Кто-то уже изменил текст/);
  await save();
  expect(server.document.payload.content).toBe('мой, дальше');

  Object.assign(server.document, { status: 'signed' });
  await act(async () => result.current.editForm.set({ status: 'archived' }));
  await save();
  expect(server.document).toMatchObject({ status: 'signed' });
  expect(result.current.saveDocM.error).toMatch(/^Статус документа уже изменился: «Подписан»/);
});

test('an old title or text that a colleague brings back is not replaced unseen', async () => {
  const page = await openPage();
  const { result, server, hold } = page;
  const save = () => act(() => result.current.saveDocM.mutateAsync().catch(() => {}));
  const type = (text: string) =>
    act(async () => result.current.editForm.set({ title: text, content: text }));
  await openEditor(page);
  await type('мой');
  const release = hold('PATCH /documents/d');
  await act(async () => result.current.saveDocM.mutate());
  await type('мой, дальше');
  await release();
  await waitFor(() => expect(result.current.saveDocM.isPending).toBe(false));

  const { payload } = server.document;
  Object.assign(server.document, { title: 'Договор', payload: { ...payload, content: 'первый' } });
  await save();
  expect(server.document).toMatchObject({ title: 'Договор', payload: { content: 'первый' } });
  await save();
  expect(server.document).toMatchObject({
    title: 'мой, дальше',
    payload: { content: 'мой, дальше' },
  });
});

test('a save is not refused over what another document changes meanwhile', async () => {
  const page = await openPage();
  const { result, server, hold } = page;
  await openEditor(page);
  await act(async () => result.current.editForm.set({ title: 'Мой' }));
  const release = hold('GET /documents/d');
  await act(async () => result.current.saveDocM.mutate());

  await act(async () => result.current.openEditDoc({ id: 'e' }));
  await waitFor(() => expect(result.current.editForm.isLoaded).toBe(true));
  await act(async () => result.current.editForm.set({ content: 'другой' }));
  const releaseOther = hold('GET /documents/e');
  await act(async () => result.current.saveDocM.mutate());
  await release();
  await waitFor(() => expect(server.document.title).toBe('Мой'));
  await releaseOther();
});

test('a text typed back while the record is read takes no colleague’s along unseen', async () => {
  const page = await openPage();
  const { result, server, hold } = page;
  const type = (content: string) => act(async () => result.current.editForm.set({ content }));
  await openEditor(page);
  await type('мой');
  server.document.payload.content = 'чужой';
  const release = hold('GET /documents/d');
  await act(async () => result.current.saveDocM.mutate());
  await type('первый');
  await release();
  await waitFor(() => expect(result.current.saveDocM.isPending).toBe(false));
  expect(server.document.payload.content).toBe('чужой');
});

test('nobody changes a signed text, or signs a changed one, without knowing of it', async () => {
  const page = await openPage();
  const { result, server } = page;
  const save = () => act(() => result.current.saveDocM.mutateAsync().catch(() => {}));
  const sign = () => act(() => result.current.transitionDocM.mutateAsync('signed').catch(() => {}));
  await openEditor(page);
  await act(async () => result.current.editForm.set({ content: 'мой' }));
  Object.assign(server.document, { status: 'signed' });
  await save();
  expect(server.document.payload.content).toBe('первый');
  expect(result.current.saveDocM.error).toMatch(/^Документ уже подписан/);
  await save();
  expect(server.document.payload.content).toBe('мой');

  const payload = { ...server.document.payload, content: 'чужой' };
  Object.assign(server.document, { status: 'review', payload });
  await sign();
  expect(server.document).toMatchObject({ status: 'review' });
  await waitFor(() => expect(result.current.editForm.getValues().content).toBe('чужой'));
  await sign();
  expect(server.document).toMatchObject({ status: 'signed' });

  Object.assign(server.document, { status: 'review' });
  await act(() => result.current.documentDetailQ.refetch());
  await waitFor(() => expect(result.current.editForm.getValues().status).toBe('review'));
  await act(async () => result.current.editForm.set({ status: 'signed' }));
  server.document.payload = { ...payload, content: 'новый' };
  await save();
  expect(server.document).toMatchObject({ status: 'review' });
  await save();
  expect(server.document).toMatchObject({ status: 'signed' });

  // The editor may close while the edits before the signature are being saved.
  Object.assign(server.document, { status: 'review' });
  const { transitionDocM } = result.current;
  await act(async () => result.current.closeEditDoc('d'));
  await waitFor(() =>
    expect(queryClient.getQueryData(documentQuery('d').queryKey)).toBeUndefined(),
  );
  server.document.payload = { ...payload, content: 'последний' };
  await act(() => transitionDocM.mutateAsync('signed').catch(() => {}));
  expect(server.document).toMatchObject({ status: 'review' });
});

test.each(['applyRequisitesM', 'generateAiM'] as const)(
  'a signed text is rewritten only at the second try: %s',
  async (name) => {
    const page = await openPage();
    const { result, server, sent } = page;
    await waitFor(() => expect(result.current.counterparties.items).toHaveLength(1));
    await openEditor(page);
    Object.assign(server.document, { status: 'signed' });
    const [client] = result.current.counterparties.items;
    const rewrite = () => act(async () => client && result.current[name].mutate(client as never));
    await rewrite();
    await waitFor(() => expect(result.current[name].error).toMatch(/^Уже подписано/));
    expect(sent('POST')).toEqual([]);
    await rewrite();
    await waitFor(() => expect(sent('POST')).toHaveLength(1));
  },
);

test('an editor that is opened again knows what is being written', async () => {
  const page = await openPage();
  const { result, server, hold } = page;
  await openEditor(page);
  const releaseSave = hold('PATCH /documents/d');
  await act(async () => result.current.editForm.set({ title: 'Аренда' }));
  expect(result.current.editForm.hasUnsent()).toBe(true);
  await act(async () => result.current.saveDocM.mutate());
  expect(result.current.editForm.hasUnsent()).toBe(false);
  await act(async () => result.current.closeEditDoc('d'));
  await openEditor(page);
  expect(result.current.saveDocM.isPending).toBe(true);
  expect(result.current.editForm.getValues().title).toBe('Аренда');

  server.failing.add('PATCH /documents/d');
  await releaseSave();
  await waitFor(() => expect(result.current.saveDocM.isPending).toBe(false));
  expect(result.current.editForm.getChanges()).toEqual({ title: 'Аренда' });

  // A new text takes the title along.
  server.failing.clear();
  const releaseText = hold('POST /documents/d/generate-ai-content');
  await act(async () => result.current.generateAiM.mutate());
  await act(async () => result.current.closeEditDoc('d'));
  await openEditor(page);
  expect(result.current.isRewriting).toBe(true);
  await releaseText();
  await waitFor(() => expect(result.current.editForm.getValues().content).toBe('от AI'));
  expect(result.current.isRewriting).toBe(false);
});

test('each opening reads the next steps, which a colleague may have changed by then', async () => {
  const page = await openPage();
  const reads = () =>
    page.sent('GET').filter(({ path }) => path === '/documents/d/workflow-context');
  await openEditor(page);
  await act(async () => page.result.current.closeEditDoc('d'));
  await openEditor(page);
  await waitFor(() => expect(reads()).toHaveLength(2));
});

test('a transition is no unsaved edit, and a later save does not repeat it', async () => {
  const page = await openPage();
  const { result, server } = page;
  await openEditor(page);
  await act(async () => result.current.editForm.set({ content: 'второй' }));
  await act(() => result.current.saveDocM.mutateAsync());

  server.failing.add('GET /documents/d');
  await act(() => result.current.transitionDocM.mutateAsync('review'));
  await waitFor(() => expect(result.current.editForm.getValues().status).toBe('review'));
  expect(result.current.editForm.getValues().content).toBe('второй');
  expect(result.current.editForm.hasUnsent()).toBe(false);

  server.failing.clear();
  Object.assign(server.document, { status: 'signed' });
  await act(() => result.current.saveDocM.mutateAsync());
  expect(server.document).toMatchObject({ status: 'signed' });
});

test("saving a counterparty keeps a colleague's change since the list was loaded", async () => {
  const { result, server, sent } = await openPage();
  await act(async () => result.current.openEditCounterparty('c'));
  await waitFor(() => expect(result.current.editCpForm.isLoaded).toBe(true));

  server.counterparty = { ...server.counterparty, bankDetails: { bik: 'новый' } };
  await act(async () => result.current.editCpForm.set({ phone: '+7 900' }));
  await act(() => result.current.saveCpM.mutateAsync());
  expect(sent('PATCH')[0]?.body).toMatchObject({
    name: 'Юг',
    bankDetails: { bik: 'новый' },
    contactInfo: { phone: '+7 900' },
  });
});

test('a counterparty that a colleague deletes stays open under typed text only', async () => {
  const { result, server } = await openPage();
  await act(async () => result.current.openEditCounterparty('c'));
  await waitFor(() => expect(result.current.editCpForm.isLoaded).toBe(true));
  await act(async () => result.current.editCpForm.set({ phone: '+7 900' }));

  server.counterparty = { ...server.counterparty, id: 'next' };
  await act(() => refresh(['moneyCounterparties']));
  await waitFor(() => expect(result.current.counterparties.items[0]?.id).toBe('next'));
  expect(result.current.editedCp?.id).toBe('c');
  expect(result.current.editCpForm.getValues()).toMatchObject({ name: 'Юг', phone: '+7 900' });

  await act(async () => result.current.editCpForm.reset());
  expect(result.current.editedCp).toBeUndefined();
});

test('a new counterparty is listed although the list fails to reload', async () => {
  const { result, server } = await openPage();
  await waitFor(() => expect(result.current.counterparties.items).toHaveLength(1));
  server.failing.add('GET /money/counterparties?includeUnbound=1');
  await act(async () => result.current.newCpForm.set({ name: 'Север' }));
  await act(() => result.current.createCpM.mutateAsync());
  expect(result.current.counterparties.items).toMatchObject([{ name: 'Юг' }, { name: 'Север' }]);
});

test('the body block hands its draft to the editor and follows what that saves', async () => {
  const { result } = await openPage();
  await act(() => result.current.createDocM.mutateAsync());
  await waitFor(() => expect(result.current.bodyForm.isLoaded).toBe(true));
  await act(async () => result.current.bodyForm.set({ content: 'черновик' }));

  await act(async () =>
    result.current.openEditDoc({ id: result.current.createdDocForRequisitesId }),
  );
  await waitFor(() => expect(result.current.editForm.isLoaded).toBe(true));
  expect(result.current.editForm.getValues().content).toBe('черновик');
  await act(async () => result.current.editForm.set({ content: 'из редактора' }));
  await act(() => result.current.saveDocM.mutateAsync());
  await waitFor(() => expect(result.current.bodyForm.getValues().content).toBe('из редактора'));
});

test('a draft that moves to the editor replaces no text that has come unseen behind it', async () => {
  const { result, server } = await openPage();
  await act(() => result.current.createDocM.mutateAsync());
  await waitFor(() => expect(result.current.bodyForm.isLoaded).toBe(true));
  await act(async () => result.current.bodyForm.set({ content: 'черновик' }));
  server.document = { ...server.document, payload: { content: 'чужой', source: 'plan' } };
  await act(() => refresh(documentQuery('d').queryKey));

  await act(async () => result.current.openEditDoc({ id: 'd' }));
  await waitFor(() => expect(result.current.editForm.getValues().content).toBe('черновик'));
  await act(() => result.current.saveDocM.mutateAsync().catch(() => undefined));
  expect(server.document.payload.content).toBe('чужой');
});

test('the old text, typed back after a lost save, stays when it moves to the editor', async () => {
  const { result, server, hold } = await openPage();
  const type = (content: string) => act(async () => result.current.bodyForm.set({ content }));
  await act(() => result.current.createDocM.mutateAsync());
  await waitFor(() => expect(result.current.bodyForm.isLoaded).toBe(true));
  await type('черновик');
  server.lost.add('PATCH /documents/d');
  const release = hold('PATCH /documents/d');
  await act(async () => result.current.saveCreateFlowContractBodyM.mutate());
  // The connection is gone for a while.
  server.failing.add('GET /documents/d');
  await release();
  await waitFor(() => expect(result.current.saveCreateFlowContractBodyM.isPending).toBe(false));
  server.document = { ...server.document, payload: { content: 'черновик', source: 'plan' } };
  await type('первый');
  await act(async () => result.current.openEditDoc({ id: 'd' }));

  server.failing.clear();
  server.lost.clear();
  await act(() => refresh(documentQuery('d').queryKey));
  expect(result.current.editForm.getValues().content).toBe('первый');
  await act(() => result.current.saveDocM.mutateAsync());
  expect(server.document.payload.content).toBe('первый');
});

test('a text typed back during its save is stored before the next document takes its place', async () => {
  const { result, server, hold } = await openPage();
  const type = (content: string) => act(async () => result.current.bodyForm.set({ content }));
  await act(() => result.current.createDocM.mutateAsync());
  await waitFor(() => expect(result.current.bodyForm.isLoaded).toBe(true));
  const release = hold('PATCH /documents/d');
  await type('черновик');
  await act(async () => result.current.saveCreateFlowContractBodyM.mutate());
  await type('первый');
  await act(async () => result.current.createDocM.mutate());
  await release();
  await waitFor(() => expect(result.current.createDocM.isPending).toBe(false));
  expect(server.document.payload.content).toBe('первый');
});

test.each([0, 60_000])(
  'a project that is linked %i ms before a creation ends is chosen for the next document',
  async (ms) => {
    const { result, hold } = await openPage();
    const release = hold('POST /documents');
    await act(async () => result.current.createForm.set({ title: 'Аренда', projectId: 'first' }));
    await act(async () => result.current.createDocM.mutate());
    jest.useFakeTimers();
    await act(async () => void result.current.presetDocument({ projectId: 'next' }));
    await act(() => jest.advanceTimersByTimeAsync(ms));
    jest.useRealTimers();
    await release();
    await waitFor(() => expect(result.current.createForm.getValues().projectId).toBe('next'));
  },
);

test('a link whose page was closed during a creation chooses no project for the next page', async () => {
  const first = await openPage();
  const release = first.hold('POST /documents');
  await act(async () => first.result.current.createForm.set({ title: 'Аренда' }));
  await act(async () => first.result.current.createDocM.mutate());
  await first.unmount();
  const linked = await renderHookInApp(() => useDocumentsPageState());
  await act(async () => void linked.result.current.presetDocument({ projectId: 'closed' }));
  await linked.unmount();
  const { result } = await renderHookInApp(() => useDocumentsPageState());
  expect(result.current.createForm.getValues().title).toBe('Аренда');
  await release();
  await waitFor(() => expect(result.current.createDocM.isPending).toBe(false));
  expect(result.current.createForm.getValues().projectId).toBe('');
});

test('a project that is linked after a creation has failed asks about its text', async () => {
  const { result, server } = await openPage();
  server.failing.add('POST /documents');
  await act(async () => result.current.createForm.set({ prompt: 'Аренда склада' }));
  await act(() => result.current.createDocM.mutateAsync().catch(() => undefined));
  await act(() => result.current.presetDocument({ projectId: 'next' }));
  await screen.findByText('Закрыть без сохранения?');
  expect(result.current.createForm.getValues().projectId).toBe('');
});

test('a project that is linked before a creation fails asks nothing, and leaves it alone', async () => {
  const { result, server, hold } = await openPage();
  const release = hold('POST /documents');
  server.failing.add('POST /documents');
  await act(async () => result.current.createForm.set({ prompt: 'Аренда склада' }));
  await act(async () => result.current.createDocM.mutate());
  await act(async () => void result.current.presetDocument({ projectId: 'next' }));
  await release();
  await waitFor(() => expect(result.current.createDocM.isPending).toBe(false));
  expect(useAlerts.getState().alerts).toEqual([]);
  expect(result.current.createForm.getValues()).toMatchObject({
    prompt: 'Аренда склада',
    projectId: '',
  });
});

test('an HR document counts as created when the profile update after it fails', async () => {
  const { result, server, sent } = await openPage();
  const toasts = recordToasts();
  await act(async () => result.current.createForm.set({ counterpartyId: 'c', templateId: 't' }));
  await act(async () => result.current.goToView('documents_create', { hr: true }));
  expect(result.current.createType).toBe('hr');

  await act(async () => result.current.setCreateType('job_instruction'));
  await act(async () => result.current.createForm.set({ employeeUserId: 'u' }));
  server.failing.add('POST /people/employee-profiles');
  await act(() => result.current.createDocM.mutateAsync());

  expect(sent('POST').map(({ body }) => body)).toEqual([
    {
      type: 'job_instruction',
      title: 'Без названия',
      payload: { content: '', employeeUserId: 'u' },
    },
    { userId: 'u', jobDescriptionDocumentId: 'd' },
  ]);
  expect(result.current.createdDocForRequisitesId).toBe('d');
  await waitFor(() => expect(toasts).toEqual(['Документ создан', expect.stringContaining('Сбой')]));
});

test('an action asks before a repeat only after a lost response of its own', async () => {
  const { result, server } = await openPage();
  server.lost.add('POST /documents/template-samples/finalize');
  await act(async () => result.current.finalizeSampleM.mutate());
  await waitFor(() => expect(result.current.finalizeSampleM.isPending).toBe(false));
  await act(() => result.current.createDocM.mutateAsync());
  expect(result.current.finalizeSampleM.isUnanswered()).toBe(true);

  await act(async () => result.current.deals.setSelectedDealForDocsId('d'));
  server.lost.add('POST /money/deals/d/documents/refresh');
  await act(async () => result.current.deals.refreshDealDocumentsM.mutate());
  await waitFor(() => expect(result.current.deals.refreshDealDocumentsM.isPending).toBe(false));
  expect(result.current.deals.generateDealDocumentM.isUnanswered()).toBe(false);
});

test('an answer about one document is not shown over another', async () => {
  const page = await openPage();
  const { result, hold } = page;
  const toasts = recordToasts();
  await openEditor(page);
  const release = hold('POST /documents/d/summary');
  await act(async () => result.current.summarizeM.mutate());
  await act(async () => result.current.openEditDoc({ id: 'other' }));
  await release();
  await waitFor(() => expect(result.current.summarizeM.isPending).toBe(false));
  expect(toasts).toEqual([]);
  expect(result.current.openingForm.getValues().aiResultText).toBe('');
  await openEditor(page);
  expect(result.current.openingForm.getValues().aiResultText).not.toBe('');
});

test("one template's text never lands in another", async () => {
  const { result, hold, sent } = await openPage();
  const releaseA = hold('GET /documents/templates/a');
  const releaseB = hold('GET /documents/templates/b');
  await act(async () => result.current.beginTemplateCatalogEdit('a'));
  await act(async () => result.current.beginTemplateCatalogEdit('b'));
  await releaseA();
  await act(async () => result.current.saveTemplateCatalogM.mutate());
  expect(sent('PATCH')).toEqual([]);

  await releaseB();
  await waitFor(() => expect(result.current.templateForm.isLoaded).toBe(true));
  await act(() => result.current.saveTemplateCatalogM.mutateAsync());
  expect(sent('PATCH')).toMatchObject([
    {
      path: '/documents/templates/b',
      body: { name: 'b', contentOrFileRef: '/documents/templates/b' },
    },
  ]);
  expect(result.current.templateEditingId).toBeNull();
});

test("a contract's client and template neither hold up an HR document nor go into it", async () => {
  const { result, server, sent } = await openPage();
  await waitFor(() => expect(result.current.counterparties.items).toHaveLength(1));
  const { createForm, goToView } = result.current;
  await act(async () => goToView('documents_create'));
  await act(async () => createForm.set({ counterpartyId: 'c', templateId: 't' }));
  server.counterparty.id = 'other';
  await act(() => refresh(['moneyCounterparties']));

  await act(() => result.current.createDocM.mutateAsync().catch(() => {}));
  expect(result.current.createDocM.error).toMatch(/^«Юг» больше нет в списке/);
  await act(async () => goToView('documents_create', { hr: true }));
  await act(() => result.current.createDocM.mutateAsync());
  expect(sent('POST').map(({ body }) => body)).toEqual([
    { type: 'hr', title: 'Без названия', payload: { content: '' } },
  ]);
  await waitFor(() => expect(result.current.createdDocQ.isSuccess).toBe(true));
});

test('the text of a staff document is not continued as a contract', async () => {
  const { result } = await openPage();
  const promptElsewhere = async () => {
    const next = await renderHookInApp(() => useDocumentsPageState());
    const { prompt } = next.result.current.createForm.getValues();
    next.unmount();
    return prompt;
  };
  await act(async () => result.current.createForm.set({ prompt: 'Оклад' }));
  expect(await promptElsewhere()).toBe('Оклад');
  await act(async () => result.current.goToView('documents_create', { hr: true }));
  expect(await promptElsewhere()).toBe('');
});
