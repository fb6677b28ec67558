import { fakeBackend } from '@test/fakeBackend';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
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
  await waitFor(() => expect(result.current.appealDrafts.getValues()).toEqual({}));
});
