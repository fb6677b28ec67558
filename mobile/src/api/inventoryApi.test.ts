/*
 * Checks the inventory calls against a fake backend: the requests they send, the names that files
 * get, and how a deletion ends. The functions are imported through the module that joins shipments
 * and stock, so its re-exports are covered as well.
 */
import { fakeBackend } from '@test/fakeBackend';
import {
  deleteProduct,
  exportPriceList,
  listBalances,
  listShipments,
  listWarehouses,
  mapShipmentLines,
  printShipment,
  type ShipmentDocType,
} from './inventoryApi';

/**
 * Serves as both the argument and the expected body, so the line has to arrive unchanged.
 */
const mapping = { lineId: 'l', productId: 'p', warehouseId: 'w' };

// The shipment filters are given in reverse order and with an empty status, so the expected path
// shows both that the function sets the order and that an empty text is dropped. The space in the
// search text becomes a plus sign.
test.each<[string, () => Promise<unknown>, object]>([
  ['warehouses in use', () => listWarehouses(), { path: '/inventory/warehouses' }],
  [
    'a false flag is left out',
    () => listWarehouses({ includeArchived: false }),
    { path: '/inventory/warehouses' },
  ],
  [
    'warehouses with the archive',
    () => listWarehouses({ includeArchived: true }),
    { path: '/inventory/warehouses?includeArchived=true' },
  ],
  ['the stock of every warehouse', () => listBalances(''), { path: '/inventory/balances' }],
  [
    'shipments are filtered in a fixed order',
    () =>
      listShipments({
        limit: 50,
        page: 1,
        q: 'УПД 7',
        to: '2026-02-01',
        from: '2026-01-01',
        shipmentType: 'external',
        status: '',
      }),
    {
      path: '/inventory/shipments?shipmentType=external&from=2026-01-01&to=2026-02-01&q=%D0%A3%D0%9F%D0%94+7&page=1&limit=50',
    },
  ],
  [
    'matched lines',
    () => mapShipmentLines('s', [mapping]),
    {
      method: 'PATCH',
      path: '/inventory/shipments/s/map-lines',
      body: { mappings: [mapping] },
    },
  ],
])('%s', async (_, send, request) => {
  const calls = fakeBackend(() => ({}));
  await send();
  expect(calls).toMatchObject([request]);
});

// The first two rows send no header and get the fallback name of their type. In the third the
// percent-encoded UTF-8 name is decoded and wins over the fallback.
test.each<{ type: ShipmentDocType; headers: Record<string, string>; filename: string }>([
  { type: 'invoice', headers: {}, filename: 'schet.pdf' },
  { type: 'upd', headers: {}, filename: 'upd.pdf' },
  {
    type: 'upd',
    headers: { 'content-disposition': "attachment; filename*=UTF-8''%D0%A3%D0%9F%D0%94-7.pdf" },
    filename: 'УПД-7.pdf',
  },
])('a printed $type is named $filename', async ({ type, headers, filename }) => {
  const calls = fakeBackend(() => ({ body: '%PDF', headers }));
  const file = await printShipment('s', type);
  expect(calls).toMatchObject([
    { method: 'POST', path: `/inventory/shipments/s/print?type=${type}&format=pdf`, body: {} },
  ]);
  expect(file.filename).toBe(filename);
  // Decoding the bytes shows that the content passes through along with the name.
  expect(new TextDecoder().decode(file.arrayBuffer)).toBe('%PDF');
});

test('a price list without a name leaves the name to its caller', async () => {
  fakeBackend(() => ({ body: 'PK' }));
  const file = await exportPriceList({ format: 'xlsx', warehouseIds: null });
  // Unlike printShipment, exportPriceList adds no fallback, so null reaches the caller.
  expect(file.filename).toBeNull();
});

test('a product is deleted or the error is reported', async () => {
  fakeBackend(() => ({ body: { deleted: true } }));
  expect(await deleteProduct('p')).toBeUndefined();
  fakeBackend(() => ({ status: 409, body: { message: 'Есть остаток' } }));
  // The error must surface even though a successful response is thrown away, which depends on the
  // await inside deleteProduct.
  await expect(deleteProduct('p')).rejects.toMatchObject({ status: 409 });
});
