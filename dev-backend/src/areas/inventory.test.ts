import assert from 'node:assert/strict';
import { test } from 'node:test';
import { signUp } from '../testing';

async function stocked(qty: string) {
  const owner = await signUp();
  const [{ id: warehouseId }] = (await owner.get('/inventory/warehouses')).body;
  const { id: productId } = (
    await owner.post('/inventory/products', { sku: 'Ц-1', name: 'Цемент' })
  ).body;
  await owner.post('/inventory/inventory-receipt', { warehouseId, productId, qty });
  const client = await owner.post('/money/counterparties', { name: 'Клиент', type: 'client' });
  const ship = async (...quantities: string[]) =>
    (
      await owner.post('/inventory/shipments', {
        counterpartyId: client.body.id,
        warehouseId,
        vatRate: 20,
        documentDate: '2026-03-01',
        lines: quantities.map((quantity) => ({ productId, quantity, unitPrice: '120' })),
      })
    ).body;
  const balance = async () => (await owner.get('/inventory/balances')).body[0].qty;
  return { owner, warehouseId, productId, ship, balance };
}

test('a shipment includes its VAT and writes stock off once', async () => {
  const { owner, ship, balance } = await stocked('10');
  const { id, totalAmount, totalVatAmount } = await ship('2,5');
  assert.deepEqual([totalAmount, totalVatAmount], ['300.00', '50.00']);
  assert.equal((await owner.post(`/inventory/shipments/${id}/post`)).status, 200);
  assert.equal((await owner.post(`/inventory/shipments/${id}/post`)).status, 400);
  assert.equal((await owner.delete(`/inventory/shipments/${id}`)).status, 400);
  assert.equal(await balance(), '7.5000');
});

test('lines that together exceed the stock book nothing', async () => {
  const { owner, ship, balance } = await stocked('10');
  const { id } = await ship('6', '6');
  const refusal = await owner.post(`/inventory/shipments/${id}/post`);
  assert.equal(new TextDecoder().decode(refusal.bytes), 'Недостаточно остатка: Цемент.');
  assert.equal(await balance(), '10.0000');
});

test('a product and its warehouse can be deleted only after the stock is counted to zero', async () => {
  const { owner, warehouseId, productId } = await stocked('3');
  const paths = [`/inventory/products/${productId}`, `/inventory/warehouses/${warehouseId}`];
  for (const path of paths) assert.equal((await owner.delete(path)).status, 400);
  await owner.post('/inventory/inventory-adjustment', {
    warehouseId,
    lines: [{ productId, actualQty: '0.0000' }],
  });
  for (const path of paths) assert.equal((await owner.delete(path)).status, 204);
});

test('a new default warehouse replaces the old one and gets new products', async () => {
  const owner = await signUp();
  const { id } = (
    await owner.post('/inventory/warehouses', { code: 'Б', name: 'Второй', isDefault: true })
  ).body;
  const listed: { isDefault: boolean }[] = (await owner.get('/inventory/warehouses')).body;
  assert.deepEqual(
    listed.map(({ isDefault }) => isDefault),
    [false, true],
  );
  const product = await owner.post('/inventory/products', { sku: 'А', name: 'Анкер' });
  assert.equal(product.body.defaultWarehouseId, id);
});
