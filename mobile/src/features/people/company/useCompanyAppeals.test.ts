import { fakeBackend } from '@test/fakeBackend';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { ChangedMeanwhileError } from '@/data/layOver';
import { useCompanyAppeals } from './useCompanyAppeals';

test('a comment leaves what a colleague has decided meanwhile, also on a later page', async () => {
  const appeals = Array.from({ length: 60 }, (_, n) => ({ id: `${n}`, status: 'in_progress' }));
  const calls = fakeBackend(({ path }) => {
    const offset = Number(/offset=(\d+)/.exec(path)?.[1]);
    return { body: { items: appeals.slice(offset, offset + 50), total: 60 } };
  });
  const { result } = renderHookInApp(() => useCompanyAppeals(true, false));
  act(() => result.current.setCompanyAppealsOffset(50));
  await waitFor(() => expect(result.current.companyAppealsQ.data?.items).toHaveLength(10));
  const appeal = result.current.companyAppealsQ.data?.items[9];
  if (!appeal) throw new Error('The last appeal is missing');

  appeals[59] = { id: '59', status: 'approved' };
  act(() => result.current.appealDrafts.set({ 59: { resultComment: ' Готово ' } }));
  await act(() => result.current.updateAppealM.mutateAsync(appeal));
  expect(calls.find(({ method }) => method === 'PATCH')).toMatchObject({
    path: '/people/appeals/59',
    body: { status: 'approved', resultComment: 'Готово' },
  });
  expect(result.current.appealDrafts.getValues()).toEqual({});
});

test.each([
  { typed: { resultComment: 'Нет' }, theirs: { resultComment: 'Купим в марте' }, told: 'Купим' },
  { typed: { status: 'rejected' }, theirs: { status: 'approved' }, told: 'Согласовано' },
] as const)('a colleague’s $theirs is not replaced unseen', async ({ typed, theirs, told }) => {
  const appeal = { id: 'a', status: 'in_progress', resultComment: '' };
  const calls = fakeBackend(() => ({ body: { items: [appeal], total: 1 } }));
  const { result } = renderHookInApp(() => useCompanyAppeals(true, false));
  await waitFor(() => expect(result.current.companyAppealsQ.data?.items).toHaveLength(1));
  const [shown] = result.current.companyAppealsQ.data?.items ?? [];
  if (!shown) throw new Error('The appeal is missing');
  act(() => result.current.appealDrafts.set({ a: typed }));
  Object.assign(appeal, theirs);
  await act(() => result.current.updateAppealM.mutateAsync(shown).catch(() => {}));
  expect(result.current.updateAppealM.error).toContain(`«${told}`);
  expect(calls.every(({ method }) => method === 'GET')).toBe(true);
  await act(() => result.current.updateAppealM.mutateAsync(shown));
  expect(calls.some(({ method }) => method === 'PATCH')).toBe(true);
});

test('the old comment, typed back after a save without a response, is saved', async () => {
  let appeal = { id: 'a', status: 'in_progress', resultComment: 'Завтра' };
  let isLost = true;
  fakeBackend(({ method, body }) => {
    if (method === 'PATCH') appeal = { ...appeal, ...(body as object) };
    if (isLost && appeal.resultComment !== 'Завтра') throw new Error('lost');
    return { body: { items: [appeal], total: 1 } };
  });
  const { result } = renderHookInApp(() => useCompanyAppeals(true, false));
  await waitFor(() => expect(result.current.companyAppealsQ.data?.items).toHaveLength(1));
  const save = async (resultComment: string) => {
    const [shown] = result.current.companyAppealsQ.data?.items ?? [];
    if (!shown) throw new Error('The appeal is missing');
    act(() => result.current.appealDrafts.set({ a: { resultComment } }));
    await act(() => result.current.updateAppealM.mutateAsync(shown).catch(() => {}));
  };
  await save('В пятницу');
  expect(appeal.resultComment).toBe('В пятницу');
  isLost = false;
  await save('Завтра');
  expect(appeal.resultComment).toBe('Завтра');
});

test('an old comment that a colleague brings back is not replaced unseen', async () => {
  let appeal = { id: 'a', status: 'in_progress', resultComment: 'Завтра' };
  let answer = () => {};
  const held = new Promise<void>((resolve) => {
    answer = resolve;
  });
  fakeBackend(async ({ method, body }) => {
    if (method === 'PATCH') {
      appeal = { ...appeal, ...(body as object) };
      await held;
    }
    return { body: { items: [appeal], total: 1 } };
  });
  const { result } = renderHookInApp(() => useCompanyAppeals(true, false));
  await waitFor(() => expect(result.current.companyAppealsQ.data?.items).toHaveLength(1));
  const [shown] = result.current.companyAppealsQ.data?.items ?? [];
  if (!shown) throw new Error('The appeal is missing');
  const type = (resultComment: string) =>
    act(() => result.current.appealDrafts.set({ a: { resultComment } }));
  type('В пятницу');
  const saving = result.current.updateAppealM.mutateAsync(shown);
  await waitFor(() => expect(appeal.resultComment).toBe('В пятницу'));
  type('В субботу');
  answer();
  await act(() => saving);
  appeal = { ...appeal, resultComment: 'Завтра' };
  await act(() => result.current.updateAppealM.mutateAsync(shown).catch(() => {}));
  expect(appeal.resultComment).toBe('Завтра');
  await act(() => result.current.updateAppealM.mutateAsync(shown));
  expect(appeal.resultComment).toBe('В субботу');
});

test('a decision without a response that was discarded is not confirmed unseen', async () => {
  let appeal = { id: 'a', status: 'in_progress', resultComment: null };
  let isLost = false;
  fakeBackend(({ method, body }) => {
    if (isLost) throw new Error('lost');
    if (method === 'PATCH') {
      appeal = { ...appeal, ...(body as object) };
      isLost = appeal.status === 'approved';
      if (isLost) throw new Error('lost');
    }
    return { body: { items: [appeal], total: 1 } };
  });
  const { result } = renderHookInApp(() => useCompanyAppeals(true, false));
  await waitFor(() => expect(result.current.companyAppealsQ.data?.items).toHaveLength(1));
  const [shown] = result.current.companyAppealsQ.data?.items ?? [];
  if (!shown) throw new Error('The appeal is missing');
  const refusalOfSave = async () => {
    let refusal: unknown = null;
    await act(() =>
      result.current.updateAppealM.mutateAsync(shown).catch((error) => {
        refusal = error;
      }),
    );
    return refusal;
  };
  act(() => result.current.appealDrafts.set({ a: { status: 'approved' } }));
  expect(await refusalOfSave()).toBeTruthy();
  act(() => result.current.appealDrafts.reset());
  isLost = false;
  act(() => result.current.appealDrafts.set({ a: { resultComment: 'Позже' } }));
  expect(await refusalOfSave()).toBeInstanceOf(ChangedMeanwhileError);
  expect(appeal.resultComment).toBeNull();
});

test('a comment whose lost save is stored gives way to a colleague’s next one', async () => {
  let appeal = { id: 'a', status: 'in_progress', resultComment: '' };
  fakeBackend(({ method, body }) => {
    if (method !== 'PATCH') return { body: { items: [appeal], total: 1 } };
    appeal = { ...appeal, ...(body as object) };
    throw new Error('lost');
  });
  const { result } = renderHookInApp(() => useCompanyAppeals(true, false));
  await waitFor(() => expect(result.current.companyAppealsQ.data?.items).toHaveLength(1));
  const [shown] = result.current.companyAppealsQ.data?.items ?? [];
  if (!shown) throw new Error('The appeal is missing');
  act(() => result.current.appealDrafts.set({ a: { resultComment: 'Завтра ' } }));
  await act(() => result.current.updateAppealM.mutateAsync(shown).catch(() => {}));
  await act(() => result.current.companyAppealsQ.refetch());
  await waitFor(() => expect(result.current.appealDrafts.getValues()).toEqual({}));
});

test('a status that was tapped there and back leaves a colleague’s decision in sight', async () => {
  const appeal = { id: 'a', status: 'in_progress', resultComment: '' };
  fakeBackend(() => ({ body: { items: [{ ...appeal }], total: 1 } }));
  const { result } = renderHookInApp(() => useCompanyAppeals(true, false));
  await waitFor(() => expect(result.current.companyAppealsQ.data?.items).toHaveLength(1));
  const [shown] = result.current.companyAppealsQ.data?.items ?? [];
  if (!shown) throw new Error('The appeal is missing');
  act(() => result.current.editAnswer(shown, { status: 'rejected', resultComment: 'Нет' }));
  act(() => result.current.editAnswer(shown, { status: 'in_progress' }));
  expect(result.current.appealDrafts.getValues()).toEqual({ a: { resultComment: 'Нет' } });
});
