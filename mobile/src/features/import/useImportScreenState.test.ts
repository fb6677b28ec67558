import { fakeBackend } from '@test/fakeBackend';
import { recordToasts } from '@test/recordToasts';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { uploadImportFile } from '@/api/importApi';
import { queryClient } from '@/lib/queryClient';
import { useImportScreenState } from './useImportScreenState';

jest.mock('@/access/useModuleAccess', () => ({
  useModuleAccess: () => ({ canWriteModule: () => true }),
}));
jest.mock('@/platform/filePickers', () => ({
  pickDocuments: async () => [{ uri: 'file:///new.csv', name: 'new.csv' }],
}));
jest.mock('@/api/importApi', () => ({
  ...jest.requireActual('@/api/importApi'),
  uploadImportFile: jest.fn(),
}));

type Step = { status?: number; body?: unknown };

const COUNTERPARTIES = ['moneyCounterparties'];
const ISSUES = ['2', '3'].map((itemId) => ({ id: `issue-${itemId}`, itemId }));

/** Opens a session whose record is `session`; `step` responds to everything that changes it. */
async function opened(session: Record<string, unknown>, step: () => Step | Promise<Step>) {
  let created = 0;
  const calls = fakeBackend(({ method, path }) => {
    if (path === '/import/sessions') return { body: { id: `s${++created}` } };
    if (method !== 'GET') return step();
    if (path.endsWith('/s1')) return session.isDown ? { status: 500 } : { body: { session } };
    if (path.endsWith('/s2')) return { body: { session: { status: 'draft' } } };
    if (path.includes('/issues')) return session.isDown ? { status: 500 } : { body: ISSUES };
    const mappings = [{ id: '1', sourceColumn: 'ИНН', targetField: 'inn' }];
    return { body: path.includes('/preview') ? { mappings } : [] };
  });
  const { result } = renderHookInApp(useImportScreenState);
  const s = () => result.current;
  act(() => s().createSessM.mutate());
  await waitFor(() => expect(s().sessionStatus).toBe(session.status));
  return { s, calls };
}

test('a failed commit reads the session again, so that its reason shows', async () => {
  const session = { status: 'parsed' };
  const { s } = await opened(session, () => {
    Object.assign(session, { status: 'commit_failed', errorSummary: 'Нет счёта' });
    return { status: 400 };
  });
  act(() => s().commitM.mutate());
  await waitFor(() => expect(s().sessionErrorSummary).toBe('Нет счёта'));
  expect(s().step).toBe('commit');
});

test('a commit is not offered again while the session can’t be read after it', async () => {
  const session = { status: 'parsed', isDown: false };
  const { s } = await opened(session, () => {
    session.isDown = true;
    return { body: { created: 1 } };
  });
  expect(s().canCommit).toBe(true);
  await act(() => s().commitM.mutateAsync());
  await waitFor(() => expect(s().sessionQ.isError).toBe(true));
  expect(s()).toMatchObject({ sessionStatus: 'parsed', canCommit: false });
});

test('the previous file can’t be committed under the name of one that has not arrived', async () => {
  let fail = (_: Error) => {};
  jest.mocked(uploadImportFile).mockReturnValueOnce(
    new Promise((_, reject) => {
      fail = reject;
    }),
  );
  const { s } = await opened({ status: 'parsed' }, () => ({}));
  act(() => void s().uploadM.mutate());
  await waitFor(() => expect(s().selectedFileName).toBe('new.csv'));
  expect(s().canCommit).toBe(false);

  await act(async () => fail(new Error('Нет сети')));
  expect(s()).toMatchObject({ uploadM: { isPending: false }, canCommit: false });

  act(() => void s().uploadM.mutate());
  await waitFor(() => expect(s().canCommit).toBe(true));
});

test('a commit would skip the row that is just being resolved, so it waits', async () => {
  let respond = (_: Step) => {};
  const { s } = await opened(
    { status: 'awaiting_user' },
    () =>
      new Promise((resolve) => {
        respond = resolve;
      }),
  );
  expect(s().canCommit).toBe(true);
  act(() => s().resolveM.mutate('2'));
  expect(s().canCommit).toBe(false);
  await act(async () => respond({}));
  await waitFor(() => expect(s().canCommit).toBe(true));
});

test('a resolved issue leaves the list before that has been read again', async () => {
  const session = { status: 'preview_ready', isDown: false };
  const { s } = await opened(session, () => {
    session.isDown = true;
    return {};
  });
  await waitFor(() => expect(s().issues).toHaveLength(2));
  await act(() => s().resolveM.mutateAsync('2'));
  expect(s().issues.map(({ itemId }) => itemId)).toEqual(['3']);
});

test('a commit in the background is followed to its end, which refreshes other modules', async () => {
  const session = { status: 'committing' };
  const { s } = await opened(session, () => ({}));
  queryClient.setQueryData(COUNTERPARTIES, []);
  session.status = 'committed';
  await waitFor(() => expect(s().step).toBe('result'), { timeout: 8000 });
  expect(queryClient.getQueryState(COUNTERPARTIES)?.isInvalidated).toBe(true);
}, 15_000);

test('a new session takes neither the typed values nor a late response of the old one', async () => {
  const toasts = recordToasts();
  let respond = (_: Step) => {};
  const { s } = await opened(
    { status: 'preview_ready' },
    () =>
      new Promise((resolve) => {
        respond = resolve;
      }),
  );
  await waitFor(() => expect(s().mappings).toHaveLength(1));
  queryClient.setQueryData(COUNTERPARTIES, []);
  // Begun before the typing, which would refuse it.
  act(() => s().commitM.mutate());
  act(() => {
    s().mappingEdits.set({ ИНН: 'name' });
    s().resolveForm.set({ resolveNote: 'Проверено' });
    s().createSessM.mutate();
  });
  await waitFor(() => expect(s().sessionStatus).toBe('draft'));
  await act(async () => respond({ body: { created: 1 } }));
  await waitFor(() => expect(queryClient.getQueryState(COUNTERPARTIES)?.isInvalidated).toBe(true));
  expect(s()).toMatchObject({ step: 'upload', lastCommit: null, commitM: { isPending: false } });
  expect(s().mappingEdits.getValues()).toEqual({});
  expect(s().resolveForm.getValues()).toEqual({ resolveNote: '' });
  // Untold, the user would import the same file again.
  expect(toasts).toContain('Контрагенты импортированы');
});

test('a target field of blanks is saved as null, for that column only', async () => {
  const { s, calls } = await opened({ status: 'preview_ready' }, () => ({}));
  await waitFor(() => expect(s().mappings).toHaveLength(1));
  act(() => s().mappingEdits.set({ ИНН: '  ', Другая: 'name' }));
  await act(() => s().patchMappingsM.mutateAsync('ИНН'));
  expect(calls.find(({ method }) => method === 'PATCH')?.body).toEqual({
    mappings: [{ sourceColumn: 'ИНН', targetField: null }],
  });
});

test.each([
  ['import', 'commitM', 'commit-counterparties'],
  ['check', 'parseM', 'parse'],
] as const)('target fields on the screen must be saved before the %s', async (_, name, path) => {
  const { s, calls } = await opened({ status: 'preview_ready' }, () => ({}));
  await waitFor(() => expect(s().mappings).toHaveLength(1));
  // The column of another file is no longer on the screen.
  act(() => s().mappingEdits.set({ ИНН: 'name', Другая: 'name' }));
  const sent = () => calls.filter((call) => call.path.endsWith(`/${path}`));
  await act(() =>
    s()
      [name].mutateAsync()
      .catch(() => {}),
  );
  expect([s()[name].error, sent()]).toEqual(['Сначала сохраните изменённые сопоставления.', []]);
  await act(() => s().patchMappingsM.mutateAsync('ИНН'));
  await act(() => s()[name].mutateAsync());
  expect(sent()).toHaveLength(1);
});
