import { fakeBackend } from '@test/fakeBackend';
import { held } from '@test/held';
import { renderHookInApp } from '@test/render';
import { act, screen, waitFor } from '@testing-library/react-native';
import { refresh } from '@/lib/queryClient';
import { useAlerts } from '@/toast/systemAlert';
import { usePeriodPlan } from './usePeriodPlan';

afterEach(() => act(() => useAlerts.setState({ alerts: [] })));

const STORED = {
  plannedIncome: '10.50',
  plannedExpense: 2,
  plannedProfit: 8,
  sourceDocumentId: 'old',
};

async function open(defaultLegalEntityId = '') {
  const server = { failsToLoad: false };
  const entities = [{ id: 'kept' }, { id: 'gone' }];
  const calls = fakeBackend(({ method, path }) => {
    if (path.endsWith('/legal-entities')) return { body: entities };
    if (method !== 'GET' || !path.startsWith('/money/plans')) return { body: [] };
    return server.failsToLoad ? { status: 500 } : { body: STORED };
  });
  const company = { defaultLegalEntityId };
  const { result, rerender } = renderHookInApp(() => usePeriodPlan(company.defaultLegalEntityId));
  await waitFor(() => expect(result.current.form.isLoaded).toBe(true));
  const setDefault = (id: string) => {
    company.defaultLegalEntityId = id;
    rerender({});
  };
  const saved = () => calls.filter(({ method }) => method === 'POST').map(({ body }) => body);
  return { result, server, entities, saved, setDefault };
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

test('another period or legal entity asks before typed figures are lost', async () => {
  const { result } = await open();
  const { periodType, periodStart, legalEntityId } = result.current;
  act(() => result.current.form.set({ income: '77' }));
  act(() => result.current.choosePeriod(periodType, periodStart));
  act(() => result.current.setLegalEntityId(legalEntityId));
  expect(useAlerts.getState().alerts).toEqual([]);
  act(() => result.current.choosePeriod('year', periodStart));
  act(() => result.current.setLegalEntityId('kept'));
  await screen.findByText('Закрыть без сохранения?');
  expect(result.current).toMatchObject({ periodType, legalEntityId });
  expect(result.current.form.getValues().income).toBe('77');
});

test('the plan of a deleted legal entity gives way to the default one, unless it has typed figures', async () => {
  const { result, entities, saved } = await open('kept');
  act(() => result.current.setLegalEntityId('gone'));
  expect(result.current.legalEntityId).toBe('gone');
  entities.pop();
  await act(() => refresh(['legalEntities']));
  await waitFor(() => expect(result.current.legalEntityId).toBe('kept'));
  await waitFor(() => expect(result.current.form.isLoaded).toBe(true));

  act(() => result.current.form.set({ income: '77' }));
  entities.pop();
  await act(() => refresh(['legalEntities']));
  await waitFor(() => expect(result.current.legalEntities.items).toEqual([]));
  await act(() => expect(result.current.saveM.mutateAsync()).rejects.toThrow('Выберите другое'));
  expect(saved()).toEqual([]);
  expect(result.current.form.getValues().income).toBe('77');
  act(() => result.current.form.reset());
  await waitFor(() => expect(result.current.legalEntityId).toBe(''));
});

test('another default legal entity is followed, but not with figures typed for the former one', async () => {
  const { result, saved, setDefault } = await open('kept');
  setDefault('gone');
  expect(result.current.legalEntityId).toBe('gone');
  await waitFor(() => expect(result.current.form.isLoaded).toBe(true));
  act(() => result.current.form.set({ income: '77' }));
  setDefault('kept');
  expect(result.current.legalEntityId).toBe('gone');
  await act(() => result.current.saveM.mutateAsync());
  expect(saved()).toMatchObject([{ legalEntityId: 'gone', plannedIncome: 77 }]);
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

test('figures typed while the plan is being deleted stay for a new one', async () => {
  const { result } = await open();
  const removal = held();
  fakeBackend(() => removal.until.then(() => ({ body: 'null' })));
  act(() => result.current.removeM.mutate());
  act(() => result.current.form.set({ income: '77' }));
  await removal.release();
  await waitFor(() => expect(result.current.planQ.data).toBeNull());
  expect(result.current.form.getValues().income).toBe('77');
});

test('nothing is saved with an empty amount, or over a plan that has not loaded', async () => {
  const { result, server, saved } = await open();
  const save = () => result.current.saveM.mutateAsync();
  act(() => result.current.form.set({ income: '' }));
  await act(() => expect(save()).rejects.toThrow('Введите корректные суммы плана'));
  act(() => result.current.form.reset());
  server.failsToLoad = true;
  act(() => result.current.setLegalEntityId('other'));
  await act(() => expect(save()).rejects.toThrow());
  expect(saved()).toEqual([]);
});

test('a slow save stays in its own period, and shows there though the refetch fails', async () => {
  const save = held();
  const { result } = await open();
  const { periodStart } = result.current;
  fakeBackend(({ method, path }) => {
    if (method === 'POST') return save.until.then(() => ({}));
    return path.includes('2020-01-01') ? { body: 'null' } : { status: 500 };
  });
  act(() => result.current.form.set({ income: '77' }));
  act(() => result.current.saveM.mutate());
  act(() => result.current.choosePeriod('year', '2020-01-01'));
  await waitFor(() => expect(result.current.form.isLoaded).toBe(true));
  await save.release();
  expect(result.current.form.getValues().income).toBe('500 000');
  act(() => result.current.choosePeriod('month', periodStart));
  await waitFor(() => expect(result.current.form.getValues().income).toBe('77'));
});
