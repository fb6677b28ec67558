import { act, waitFor } from '@testing-library/react-native';
import { fakeBackend } from '../../../test/fakeBackend';
import { renderHookInApp } from '../../../test/render';
import type { MoneyOperation } from '../../api/money/operations';
import { useAlerts } from '../../components/systemAlert';
import { resetSessionStores } from '../../session/sessionStore';
import { useLegalEntityFilterStore } from '../../stores/legalEntityFilterStore';
import { subscribeAppToast } from '../../toast/appToast';
import { useMoneyScreenState } from './useMoneyScreenState';
import { NEW_COUNTERPARTY } from './useOperationForm';

const NORTH = { id: 'north', name: 'ООО «Север»' };
const SOUTH = { id: 'south', name: 'ООО «Юг»' };

const ACCOUNTS = [
  { id: 'bank', name: 'Расчётный', type: 'bank', legalEntityId: 'north' },
  { id: 'till', name: 'Касса', type: 'cash', legalEntityId: 'south' },
];
const ITEMS = [
  { id: 'sales', name: 'Продажи', type: 'income' },
  { id: 'rent', name: 'Аренда', type: 'expense' },
  { id: 'fuel', name: 'Топливо', type: 'expense' },
];

type World = {
  role: string;
  access: object | null;
  legalEntities: object[];
  operations: Partial<MoneyOperation>[];
  shift: object | null;
  /** Paths whose next change is refused. */
  refusing: string[];
};

async function openMoney(given: Partial<World> = {}) {
  const world: World = {
    role: 'owner',
    access: null,
    legalEntities: [NORTH, SOUTH],
    operations: [],
    shift: null,
    refusing: [],
    ...given,
  };
  const calls = fakeBackend(({ method, path }) => {
    const { pathname, searchParams } = new URL(path, 'http://x');
    if (method !== 'GET') {
      const refused = world.refusing.indexOf(pathname);
      if (refused >= 0) {
        world.refusing.splice(refused, 1);
        return { status: 400, body: { message: 'Сервер отказал' } };
      }
      return { body: { id: 'created', name: 'Создано' } };
    }
    const answers: Record<string, unknown> = {
      '/auth/profile': {
        user: { id: 'me', name: 'Я' },
        currentCompanyId: 'c',
        companies: [{ id: 'c', name: 'C', roleInCompany: world.role, moduleAccess: world.access }],
      },
      '/companies/legal-entities': world.legalEntities,
      '/money/accounts': ACCOUNTS.filter(
        ({ legalEntityId }) =>
          !searchParams.get('legalEntityId') || legalEntityId === searchParams.get('legalEntityId'),
      ),
      '/money/items': ITEMS.filter(({ type }) => type === searchParams.get('type')),
      '/money/operations': world.operations.filter(
        ({ type }) => !searchParams.get('type') || type === searchParams.get('type'),
      ),
      '/money/shifts/my-open': world.shift,
    };
    return { body: pathname in answers ? answers[pathname] : [] };
  });
  const toasts: string[] = [];
  stopToasts = subscribeAppToast((message) => toasts.push(message));
  const { result } = renderHookInApp(useMoneyScreenState);
  const s = () => result.current;
  await waitFor(() => {
    expect(s().profile).not.toBeNull();
    expect(s().opAccountId).not.toBe('');
    expect(s().opItemId).not.toBe('');
    expect(s().operationsPreviewQ.isSuccess).toBe(true);
    if (s().isManagerOrAbove) expect(s().legalEntities).toHaveLength(world.legalEntities.length);
  });
  const sent = (start: string) =>
    calls
      .filter(({ method, path }) => `${method} ${path}`.startsWith(start))
      .map(({ body }) => body);
  return { s, sent, world, toasts, calls };
}

let stopToasts = () => {};
afterEach(() => {
  stopToasts();
  act(() => {
    resetSessionStores();
    useAlerts.setState({ alerts: [] });
  });
});

const operation = (id: string, fields: Partial<MoneyOperation> = {}): MoneyOperation => ({
  id,
  type: 'expense',
  amount: '1500.00',
  accountId: 'bank',
  operationDate: '2026-05-10T00:00:00.000Z',
  ...fields,
});

test('a new operation belongs to the only legal entity and keeps what is typed meanwhile', async () => {
  const { s, sent, toasts } = await openMoney({ legalEntities: [NORTH] });
  await waitFor(() => expect(s().legalEntityId).toBe('north'));
  expect(useLegalEntityFilterStore.getState().touched).toBe(false);
  await waitFor(() => expect(s().opAccountId).toBe('bank'));

  act(() => {
    s().setOpAmount('0,01');
    s().setOpDate('2026-05-14');
    s().setOpComment('Аренда за май');
    s().setOpProjectId(' p1 ');
  });
  expect(s().canCreateOp).toBe(true);
  act(() => s().createOpM.mutate());
  await waitFor(() => expect(sent('POST /money/operations')).toHaveLength(1));
  act(() => s().setOpComment('Следующая'));
  await waitFor(() => expect(s().opAmount).toBe(''));
  expect(sent('POST /money/operations')).toEqual([
    {
      type: 'expense',
      amount: 0.01,
      accountId: 'bank',
      itemId: 'rent',
      operationDate: '2026-05-14T00:00:00.000Z',
      counterpartyId: null,
      legalEntityId: 'north',
      comment: 'Аренда за май',
      projectId: 'p1',
    },
  ]);
  expect([s().opComment, s().opProjectId, s().opAccountId]).toEqual(['Следующая', '', 'bank']);
  expect(s().opDate).not.toBe('2026-05-14');
  expect(s().canCreateOp).toBe(false);
  expect(toasts).toEqual(['Операция создана']);
});

test('a counterparty created for a refused operation serves the next attempt', async () => {
  const { s, sent, world, toasts } = await openMoney({ refusing: ['/money/operations'] });
  act(() => s().setLegalEntityFilter('north'));
  await waitFor(() => expect(s().opAccountId).toBe('bank'));
  act(() => {
    s().setOpType('income');
    s().setOpCounterpartyId(NEW_COUNTERPARTY);
  });
  act(() => s().createOpM.mutate());
  await waitFor(() => expect(toasts).toEqual(['Введите название нового контрагента']));

  act(() => s().setNewOpCounterpartyName(' Ромашка '));
  act(() => s().createOpM.mutate());
  await waitFor(() => expect(toasts.at(-1)).toBe('Сервер отказал'));
  expect([s().opCounterpartyId, s().opAmount]).toEqual([NEW_COUNTERPARTY, '1 000']);
  expect(world.refusing).toEqual([]);
  act(() => s().createOpM.mutate());
  await waitFor(() => expect(s().opCounterpartyId).toBe(''));
  expect(sent('POST /money/counterparties')).toEqual([
    { name: 'Ромашка', type: 'client', inn: null, legalEntityId: 'north' },
  ]);
  expect(sent('POST /money/operations').at(-1)).toMatchObject({
    type: 'income',
    itemId: 'sales',
    counterpartyId: 'created',
  });
});

test('the form offers only what fits its type and the chosen legal entity', async () => {
  const { s, toasts } = await openMoney();
  act(() => s().createOpM.mutate());
  await waitFor(() => expect(toasts).toEqual(['Выберите юрлицо']));
  act(() => s().setOpAccountId('till'));
  act(() => s().setOpItemId('fuel'));
  act(() => s().setLegalEntityFilter('north'));
  await waitFor(() => expect(s().opAccountId).toBe('bank'));
  act(() => s().setOpType('income'));
  expect(s().opItemId).toBe('sales');
  act(() => s().setOpType('expense'));
  expect(s().opItemId).toBe('rent');
});

test('the registry folds again when it shows something else', async () => {
  const operations = Array.from({ length: 9 }, (_, day) =>
    operation(`o${day}`, {
      accountId: day ? 'bank' : 'unknown',
      type: day ? 'expense' : 'income',
      operationDate: `2026-05-0${day + 1}`,
    }),
  );
  const { s } = await openMoney({ operations });
  expect([s().registryHasMore, s().operationsListFiltered[0]?.id]).toEqual([true, 'o8']);
  act(() => s().setRegistryExpanded(true));
  act(() => s().setOperationsAccountScope('bank'));
  expect([s().registryHasMore, s().registryExpanded]).toEqual([false, false]);
  act(() => s().setOperationsAccountScope('all'));
  expect(s().registryExpanded).toBe(false);

  act(() => s().setOpTypeFilter('income'));
  await waitFor(() => expect(s().operationsListFiltered).toHaveLength(1));
  // The other blocks go by the period alone.
  expect(s().bankOpsSorted).toHaveLength(8);
});

test('an employee corrects three fields of an own operation of the open shift', async () => {
  const mine = operation('mine', { userId: 'me', cashShiftId: 'shift', comment: 'Дизель' });
  const { s, sent } = await openMoney({
    role: 'employee',
    shift: { id: 'shift', status: 'open' },
    operations: [mine],
  });
  await waitFor(() => expect(s().canShowEditOperation(mine)).toBe(true));
  expect(
    [{ ...mine, userId: 'other' }, { ...mine, cashShiftId: 'closed' }, operation('none')].map(
      s().canShowEditOperation,
    ),
  ).toEqual([false, false, false]);
  expect([s().canDeleteOperation(mine), s().legalEntities]).toEqual([false, []]);

  act(() => s().startEditOperation(mine));
  const form = s().editOp;
  expect(form).toEqual({
    mode: 'employee',
    id: 'mine',
    amount: '1 500,00',
    operationDate: '2026-05-10',
    comment: 'Дизель',
  });
  if (form) act(() => s().updateOpM.mutate({ ...form, amount: '1 600', comment: '' }));
  await waitFor(() => expect(s().editOp).toBeNull());
  expect(sent('PATCH /money/operations/mine')).toEqual([
    { amount: 1600, operationDate: '2026-05-10', comment: null },
  ]);
});

test('a viewer can change nothing', async () => {
  const mine = operation('mine', { userId: 'me', cashShiftId: 'shift' });
  const { s } = await openMoney({ role: 'viewer', shift: { id: 'shift', status: 'open' } });
  await waitFor(() => expect(s().canEmployeeEditOp(mine)).toBe(true));
  expect([s().canShowEditOperation(mine), s().canDeleteOperation(mine)]).toEqual([false, false]);
});

test('a manager corrects everything but the type, and deletes only after a question', async () => {
  const one = operation('one', { itemId: 'rent', legalEntityId: 'north', source: 'ai' });
  const { s, sent, toasts } = await openMoney({ role: 'manager', operations: [one] });
  act(() => s().startEditOperation(one));
  const form = s().editOp;
  if (form?.mode !== 'manager') throw new Error('Not the form of a manager');
  act(() => s().updateOpM.mutate({ ...form, amount: '0' }));
  await waitFor(() => expect(toasts).toEqual(['Введите корректную сумму']));
  expect(s().editOp).not.toBeNull();
  act(() => s().updateOpM.mutate({ ...form, accountId: 'till', legalEntityId: '' }));
  await waitFor(() => expect(s().editOp).toBeNull());
  expect(sent('PATCH /money/operations/one')).toEqual([
    {
      amount: 1500,
      operationDate: '2026-05-10',
      comment: null,
      itemId: 'rent',
      accountId: 'till',
      counterpartyId: null,
      legalEntityId: null,
      projectId: null,
    },
  ]);

  act(() => s().requestDeleteOperation(one));
  const [question] = useAlerts.getState().alerts;
  expect(question?.text).toBe('Удалить эту операцию (AI)?');
  expect(sent('DELETE')).toEqual([]);
  act(() => question?.buttons[1]?.onPress?.());
  await waitFor(() => expect(toasts.at(-1)).toBe('Операция удалена'));
  expect(sent('DELETE /money/operations/one')).toHaveLength(1);
});

test('an account gets a legal entity, and an emptied name or currency stays as it was', async () => {
  const { s, sent, toasts } = await openMoney();
  expect([s().canSubmitNewAccount, s().newAccountLeLabel]).toEqual([false, '']);
  act(() => s().createAccountM.mutate());
  await waitFor(() =>
    expect(toasts).toEqual(['Выберите юрлицо, к которому относится счёт или касса']),
  );
  act(() => s().setNewAccountLegalEntityId('south'));
  act(() => s().createAccountM.mutate());
  await waitFor(() => expect(s().newAccountLegalEntityId).toBe(''));
  expect(sent('POST /money/accounts')).toEqual([
    { name: 'Касса', type: 'cash', isDefault: false, legalEntityId: 'south' },
  ]);

  const [account] = s().accountsList;
  if (account) act(() => s().startEditAccount(account));
  act(() => s().setEditAccName(''));
  act(() => s().setEditAccIsDefault(true));
  act(() => s().editAccountM.mutate());
  await waitFor(() => expect(s().editAccId).toBeNull());
  expect(sent('PATCH /money/accounts/bank')).toEqual([{ isDefault: true }]);
});

test('a cash order and the registry are fetched as the screen is filtered', async () => {
  const { s, calls, toasts } = await openMoney();
  act(() => s().setFrom('2026-05-01'));
  act(() => s().setTo('2026-05-31'));
  await act(() => s().openCashOrderPdf('one', 'expense'));
  await act(() => s().openOperationsRegistryExport('xlsx'));
  expect([s().cashOrderBusyId, s().registryBusy, toasts]).toEqual([null, false, []]);
  const paths = calls.map(({ path }) => path);
  expect(paths).toContain('/money/operations/one/cash-order?type=expense');
  expect(paths).toContain(
    '/money/reports/operations-registry/export?from=2026-05-01&to=2026-05-31&format=xlsx',
  );
});
