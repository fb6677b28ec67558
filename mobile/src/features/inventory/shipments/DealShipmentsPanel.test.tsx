import { NavigationContext } from '@react-navigation/native';
import { fakeBackend } from '@test/fakeBackend';
import { typeInto } from '@test/gestures';
import { held } from '@test/held';
import { renderInApp } from '@test/render';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { useAlerts } from '@/toast/systemAlert';
import { DealShipmentsPanel } from './DealShipmentsPanel';
// Loaded ahead: compiling the lazy modal can outlast a wait on a busy machine.
import './OpenShipment';

const DRAFT = {
  id: 's',
  status: 'draft',
  shipmentType: 'internal',
  documentDate: '2026-03-01',
  warehouseId: 'w',
  lines: [{ id: 'l', productId: 'p', quantity: '100' }],
};

const READS: Record<string, unknown> = {
  '/auth/profile': { currentCompanyId: 'co', companies: [{ id: 'co', roleInCompany: 'owner' }] },
  '/inventory/warehouses': [{ id: 'w', code: 'ОСН', name: 'Основной' }],
  '/inventory/products': [{ id: 'p', sku: 'ЦЕМ', name: 'Цемент' }],
  '/inventory/balances': [{ productId: 'p', warehouseId: 'w', qty: '500' }],
  '/inventory/shipments/by-deal/d': [DRAFT],
  '/inventory/shipments/s': DRAFT,
  '/companies/legal-entities': [{ id: 'le', name: 'ООО «Север»' }],
};
const CREATED = { ...DRAFT, id: 'new' };

const NO_RESPONSE = 0;

/** The panel as the wizard's modal holds it. Writes wait for `release`. */
function open(writeStatus = 200, legalEntityId = '', created: unknown = CREATED) {
  const { until, release } = held();
  const reads = { ...READS };
  const calls = fakeBackend(async ({ method, path, body }) => {
    if (method === 'GET') return { body: (await reads[path.split('?')[0] ?? '']) ?? [] };
    await until;
    if (writeStatus === NO_RESPONSE) throw new Error('lost');
    if (method === 'PATCH' && writeStatus === 200) reads[path] = { ...DRAFT, ...(body as object) };
    return { status: writeStatus, body: created };
  });
  const navigation = { isFocused: () => true, addListener: () => () => {} };
  const wizard = (isOpen = true) => (
    <NavigationContext value={navigation as never}>
      {isOpen && navigation.isFocused() && (
        <DealShipmentsPanel dealId="d" counterpartyId="c" legalEntityId={legalEntityId} canWrite />
      )}
    </NavigationContext>
  );
  renderInApp(wizard());
  const writes = () => calls.map(({ method }) => method).filter((method) => method !== 'GET');
  const lastBody = () => calls.findLast(({ method }) => method !== 'GET')?.body;
  const setCovered = (isCovered: boolean) => {
    navigation.isFocused = () => !isCovered;
    screen.rerender(wizard());
  };
  const reopenWizard = () => {
    screen.rerender(wizard(false));
    screen.rerender(wizard());
  };
  return { release, writes, lastBody, setCovered, reopenWizard, reads };
}

async function tap(name: string | RegExp) {
  const last = () => screen.getAllByRole('button', { name }).at(-1) as never;
  await waitFor(() => expect(last()).toBeEnabled());
  await act(async () => fireEvent.press(last()));
}

async function editDraft() {
  await tap(/^Отгрузка от/);
  await tap('Открыть');
  await screen.findByDisplayValue('100');
  typeInto('Кол-во', '40');
}

test.each([
  [200, ['PATCH', 'POST']],
  [400, ['PATCH']],
])('posting from the list waits for the draft’s save, which ends with %d', async (status, sent) => {
  const { release, writes } = open(status);
  await editDraft();
  await tap('Сохранить');
  await tap('Закрыть');
  await tap('Провести');
  expect(writes()).toEqual(['PATCH']);
  await release();
  await waitFor(() => expect(writes()).toEqual(sent));
});

test('a quantity can be corrected while it is saved, but not while it is written off', async () => {
  const { release } = open();
  await editDraft();
  await tap('Сохранить');
  expect(screen.getByLabelText('Кол-во')).toBeEnabled();
  await tap('Провести');
  expect(screen.getByLabelText('Кол-во')).toBeDisabled();
  await release();
});

test('an edited draft is back after the screen was covered, but not after closing it', async () => {
  const { setCovered } = open();
  await editDraft();
  setCovered(true);
  setCovered(false);
  await screen.findByDisplayValue('40');

  await tap('Закрыть');
  const discard = useAlerts.getState().alerts[0]?.buttons.at(-1);
  await act(async () => discard?.onPress?.());
  await tap(/^Отгрузка от/);
  await tap('Открыть');
  await screen.findByDisplayValue('100');
});

test.each([
  ['le', 'le'],
  ['deleted long ago', null],
])('a shipment of a deal with the legal entity “%s” gets %s', async (dealsOwn, legalEntityId) => {
  const { lastBody } = open(200, dealsOwn);
  await tap('Создать отгрузку');
  fireEvent.press(await screen.findByText(/Цемент/));
  await tap('Создать отгрузку');
  await waitFor(() => expect(lastBody()).toMatchObject({ legalEntityId }));
});

test('a new shipment keeps its picks under another screen, and is sent once', async () => {
  const { release, writes, setCovered } = open();
  await tap('Создать отгрузку');
  fireEvent.press(await screen.findByText(/Цемент/));
  typeInto('Кол-во', '77');
  await tap('Создать отгрузку');
  setCovered(true);
  setCovered(false);
  await screen.findByDisplayValue('77');
  fireEvent.press(screen.getAllByText('Создать отгрузку').at(-1) as never);

  setCovered(true);
  await release();
  setCovered(false);
  await tap('Создать отгрузку');
  await screen.findByText('Выбрано позиций: 0');
  expect(writes()).toEqual(['POST']);
});

test.each(['modal', 'wizard'])(
  'the goods of a shipment that fails after its %s was closed are back',
  async (closed) => {
    const { release, reopenWizard } = open(400);
    await tap('Создать отгрузку');
    fireEvent.press(await screen.findByText(/Цемент/));
    typeInto('Кол-во', '77');
    await tap('Создать отгрузку');
    if (closed === 'modal') await tap('Отмена');
    else reopenWizard();
    await release();
    await tap('Создать отгрузку');
    await screen.findByDisplayValue('77');
  },
);

test('a new shipment that the response leaves out breaks nothing', async () => {
  const { release } = open(200, '', null);
  await release();
  await tap('Создать отгрузку');
  fireEvent.press(await screen.findByText(/Цемент/));
  await tap('Создать отгрузку');
  await waitFor(() => expect(screen.queryByText(/^Выбрано позиций/)).not.toBeOnTheScreen());
  expect(screen.getAllByText(/^Отгрузка от/)).toHaveLength(1);
});
