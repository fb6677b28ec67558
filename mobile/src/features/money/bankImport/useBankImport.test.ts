import { fakeBackend } from '@test/fakeBackend';
import { recordToasts } from '@test/recordToasts';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { NEW_ITEM } from './bankImportRows';
import { useBankImport } from './useBankImport';

const accountsList = [
  { id: 'bank', name: 'Расчётный', type: 'bank' as const },
  { id: 'till', name: 'Касса', type: 'cash' as const },
];
const itemsOf = {
  income: [{ id: 'sales', name: 'Продажи', type: 'income' as const }],
  expense: [
    { id: 'rent', name: 'Аренда', type: 'expense' as const },
    { id: 'fuel', name: 'Топливо', type: 'expense' as const },
  ],
};
const lists = {
  accountsList,
  itemsOf,
  counterpartiesList: [{ id: 'client' }],
  areCounterpartiesLoaded: true,
};

const line = (amount: number, more = {}) => ({
  operationDate: '2026-05-14T00:00:00.000Z',
  amount,
  description: `Платёж ${amount}`,
  ...more,
});

async function previewed(rows: object[], refusing: string[] = []) {
  const calls = fakeBackend(({ path }) => {
    if (refusing.some((one) => path.includes(one))) {
      return { status: 400, body: { message: 'Сервер отказал' } };
    }
    return { body: path.includes('preview') ? { rows, errors: null } : { id: 'created' } };
  });
  const toasts = recordToasts();
  const { result, rerender } = renderHookInApp((given: typeof lists | undefined) =>
    useBankImport(given ?? lists),
  );
  const s = () => result.current;
  act(() => {
    s().setImportModalOpen(true);
    s().setImportFile({ uri: 'file:///s.txt', name: 'выписка.txt' });
  });
  act(() => s().importPreviewM.mutate());
  await waitFor(() => expect(s().importRows).toHaveLength(rows.length));
  const confirm = async () => {
    // A second tap before the button re-renders as busy.
    act(() => {
      s().confirmImportM.mutate();
      s().confirmImportM.mutate();
    });
    await waitFor(() => expect(toasts).not.toEqual([]));
    await waitFor(() => expect(s().confirmImportM.isPending).toBe(false));
  };
  return { calls, toasts, s, rerender, confirm };
}

test('what the user chose is booked, rows with errors are skipped, and the import is reset', async () => {
  const { calls, toasts, s, confirm } = await previewed([
    line(1, { suggestedItemId: 'fuel' }),
    line(2, { error: 'Не читается' }),
    line(3),
    line(4),
    ...Array.from({ length: 36 }, (_, index) => line(index + 5)),
  ]);
  const file = { uri: 'file:///s.txt', name: 'выписка.txt', type: 'text/plain' };
  expect(calls[0]).toMatchObject({
    path: '/money/operations/import/preview?type=expense',
    body: { fields: [{ name: 'file', value: file }] },
  });
  expect(s().importAccountId).toBe('bank');

  act(() => {
    s().toggleImportRow(2);
    s().updateImportRowOperationType(3, 'income');
    s().setImportRowCounterparty(3, 'client');
    s().setImportReviewAck(true);
  });
  expect(s().importReadyRowCount).toBe(38);
  await confirm();

  expect(calls.filter(({ path }) => path.includes('confirm'))).toHaveLength(1);
  const sent = calls.at(-1) ?? { path: '', body: null };
  expect(sent.path).toBe('/money/operations/import/confirm?type=expense&autoCreateMissing=false');
  const { rows } = sent.body as { rows: object[] };
  expect(rows).toHaveLength(38);
  const booked = { operationDate: line(0).operationDate, accountId: 'bank' };
  expect(rows.slice(0, 2)).toEqual([
    { ...booked, amount: 1, description: 'Платёж 1', operationType: 'expense', itemId: 'fuel' },
    {
      ...booked,
      amount: 4,
      description: 'Платёж 4',
      operationType: 'income',
      itemId: 'sales',
      counterpartyId: 'client',
    },
  ]);
  expect(toasts).toEqual(['Операции из выписки добавлены в журнал.']);
  expect(s()).toMatchObject({
    importModalOpen: false,
    importFile: null,
    importRows: [],
    importAccountId: '',
    importReviewAck: false,
  });
});

test('a new article goes into the row it was created for, unless the row has changed', async () => {
  const { s, toasts } = await previewed([line(1), line(2)]);
  const create = async (rowIndex: number) => {
    act(() => s().setImportRowItem(rowIndex, NEW_ITEM));
    act(() => s().importNewItem.set({ name: ' Вода ' }));
    act(() => s().importCreateItemM.mutate('expense'));
  };
  await create(0);
  await waitFor(() => expect(s().importRows[0]?.itemId).toBe('created'));
  expect(s().importNewItem.getValues()).toEqual({ rowIndex: null, name: '' });

  await create(1);
  act(() => s().setImportRowItem(1, 'rent'));
  await waitFor(() => expect(toasts).toEqual(['Статья создана', 'Статья создана']));
  await waitFor(() => expect(s().importCreateItemM.isPending).toBe(false));
  expect(s().importRows[1]?.itemId).toBe('rent');
});

test('nothing is booked on an account that the filter has taken out of the list', async () => {
  const { calls, toasts, s, rerender, confirm } = await previewed([line(1)]);
  act(() => s().setImportReviewAck(true));
  expect(s().importConfirmDisabled).toBe(false);
  rerender({ ...lists, accountsList: accountsList.slice(1) });
  expect(s().importConfirmBlockedReason).toBe('Выберите счёт/кассу для всех строк.');
  await confirm();
  expect(toasts).toEqual(['Выберите счет/кассу для импорта']);
  expect(calls).toHaveLength(1);
});

test('an account chosen while the preview runs stays', async () => {
  const { s } = await previewed([line(1)]);
  act(() => s().setImportAccountId(''));
  act(() => s().importPreviewM.mutate());
  act(() => s().setImportAccountId('till'));
  await waitFor(() => expect(s().importPreviewM.isPending).toBe(false));
  expect(s().importAccountId).toBe('till');
});

test('the old rows can’t be confirmed while a new preview is running', async () => {
  const { s } = await previewed([line(1)]);
  act(() => s().setImportReviewAck(true));
  act(() => s().importPreviewM.mutate());
  expect(s().importConfirmDisabled).toBe(true);
  await waitFor(() => expect(s().importPreviewM.isPending).toBe(false));
  expect(s().importReviewAck).toBe(false);
});

test('an article created after the type was changed goes into the row', async () => {
  const { s } = await previewed([line(1)]);
  act(() => s().setImportRowItem(0, NEW_ITEM));
  act(() => s().updateImportRowOperationType(0, 'income'));
  act(() => s().importNewItem.set({ name: 'Проценты' }));
  act(() => s().importCreateItemM.mutate('income'));
  await waitFor(() => expect(s().importRows[0]?.itemId).toBe('created'));
});

test('a counterparty that the filter has taken out of the list is not booked', async () => {
  const { calls, s, rerender, confirm } = await previewed([line(1)]);
  act(() => s().setImportRowCounterparty(0, 'client'));
  rerender({ ...lists, counterpartiesList: [] });
  await confirm();
  expect(calls.at(-1)?.body).toEqual({
    rows: [expect.not.objectContaining({ counterpartyId: 'client' })],
  });
});

test('a refused import leaves everything as the user made it', async () => {
  const { toasts, s, confirm } = await previewed([line(1)], ['confirm']);
  act(() => {
    s().setImportRowItem(0, 'fuel');
    s().setImportReviewAck(true);
  });
  await confirm();
  expect(toasts).toEqual(['Сервер отказал']);
  expect(s()).toMatchObject({ importModalOpen: true, importReviewAck: true });
  expect(s().importRows[0]?.itemId).toBe('fuel');
});
