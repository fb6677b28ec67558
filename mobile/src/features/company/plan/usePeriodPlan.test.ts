import { fakeBackend } from '@test/fakeBackend';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { refresh } from '@/lib/queryClient';
import { usePeriodPlan } from './usePeriodPlan';

const STORED = {
  plannedIncome: '10.50',
  plannedExpense: 2,
  plannedProfit: 8,
  sourceDocumentId: 'old',
};

async function open() {
  const server = { failsToLoad: false };
  const calls = fakeBackend(({ method, path }) => {
    if (method !== 'GET' || !path.startsWith('/money/plans')) return { body: [] };
    return server.failsToLoad ? { status: 500 } : { body: STORED };
  });
  const { result } = renderHookInApp(() => usePeriodPlan(''));
  await waitFor(() => expect(result.current.form.isLoaded).toBe(true));
  const saved = () => calls.filter(({ method }) => method === 'POST').map(({ body }) => body);
  return { result, server, saved };
}

test('a chosen document survives typing and a refetch', async () => {
  const { result, saved } = await open();
  act(() => result.current.form.set({ sourceDocumentId: 'new' }));
  act(() => result.current.form.set({ profit: '1 000' }));
  await act(() => refresh(['moneyPlan']));
  await act(() => result.current.saveM.mutateAsync());
  expect(saved()).toMatchObject([
    { plannedIncome: 10.5, plannedProfit: 1000, sourceDocumentId: 'new' },
  ]);
});

test('a deleted plan does not refill the form, even if the refetch fails', async () => {
  const { result, server } = await open();
  server.failsToLoad = true;
  await act(() => result.current.removeM.mutateAsync());
  expect(result.current.planQ.data).toBeNull();
  expect(result.current.form.getValues()).toMatchObject({
    income: '500 000',
    sourceDocumentId: '',
  });
});

test('nothing is saved with an empty amount, or over a plan that has not loaded', async () => {
  const { result, server, saved } = await open();
  const save = () => result.current.saveM.mutateAsync();
  act(() => result.current.form.set({ income: '' }));
  await act(() => expect(save()).rejects.toThrow('Введите корректные суммы плана'));
  server.failsToLoad = true;
  act(() => result.current.setLegalEntityId('other'));
  await act(() => expect(save()).rejects.toThrow());
  expect(saved()).toEqual([]);
});
