import { fakeBackend } from '@test/fakeBackend';
import { held } from '@test/held';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { queryClient, refresh } from '@/lib/queryClient';
import { deviceKnown, deviceSet } from '@/platform/deviceStorage';
import { useAlerts } from '@/toast/systemAlert';
import { inventoryKeys } from '../inventoryKeys';
import { useCount } from './useCount';
import { useProductActions } from './useProductActions';
import { useReceipt } from './useReceipt';
import { useStock } from './useStock';
import { useWarehouseActions } from './useWarehouseActions';

const BOLT = { id: 'bolt', sku: 'Б', name: 'Болт', unit: 'шт', retailPrice: '5.00' };
const NO_PRICES = { reorderLevel: null, purchasePrice: null, markupPercent: null };
const NUT = { id: 'nut', sku: 'Г', name: 'Гайка', unit: 'шт' };

async function open() {
  const server = {
    isFirstArchived: false,
    isFirstDeleted: false,
    defaultId: 'a',
    products: [BOLT, NUT],
    balances: [{ productId: 'bolt', qty: '10' }],
    /** How often the balances can be read before that fails. */
    balanceReads: Number.POSITIVE_INFINITY,
    productsAfterWrite: null as (typeof BOLT | typeof NUT)[] | null,
    failsAfterWrite: false,
    losesResponses: false,
    refuses: false,
    hasWritten: false,
    writesAfter: Promise.resolve(),
  };
  const calls = fakeBackend(async ({ method, path }) => {
    if (method !== 'GET') {
      await server.writesAfter;
      server.hasWritten = true;
      server.products = server.productsAfterWrite ?? server.products;
      if (server.losesResponses) throw new Error('lost');
      if (server.refuses) return { status: 400 };
      return {};
    }
    if (path.startsWith('/inventory/warehouses')) {
      return {
        body: [
          { id: 'a', code: 'A', name: 'A', isArchived: server.isFirstArchived },
          { id: 'b', code: 'B', name: 'B' },
        ]
          .slice(server.isFirstDeleted ? 1 : 0)
          .map((one) => ({ ...one, isDefault: one.id === server.defaultId })),
      };
    }
    if (path.startsWith('/inventory/balances')) {
      server.balanceReads -= 1;
      return server.balanceReads < 0 ? { status: 500 } : { body: server.balances };
    }
    if (path !== '/inventory/products') return { body: [] };
    const isDown = server.failsAfterWrite && server.hasWritten;
    return isDown ? { status: 500 } : { body: server.products };
  });
  const { result, unmount } = renderHookInApp(() => {
    const stock = useStock('');
    return {
      stock,
      count: useCount(stock),
      products: useProductActions(stock),
      receipt: useReceipt(stock, true),
    };
  });
  await waitFor(() => {
    const { warehouseId, products, balanceRows } = result.current.stock;
    expect([warehouseId, products.length, balanceRows.length]).toEqual(['a', 2, 1]);
  });
  return {
    result,
    unmount,
    server,
    sent: () => calls.filter(({ method }) => method !== 'GET').map(({ body }) => body),
  };
}

test('one bad fact stops the whole count; blank ones are skipped and zero is sent', async () => {
  const { result, sent } = await open();
  const submit = (facts: Record<string, string>) =>
    act(async () => {
      result.current.count.facts.set(facts);
      result.current.count.submitInventoryCount();
    });
  await submit({ bolt: '3', nut: '-1' });
  expect(sent()).toEqual([]);
  await submit({ bolt: '0', nut: '  ' });
  await waitFor(() => expect(result.current.count.facts.getValues()).toEqual({}));
  expect(sent()).toEqual([
    { warehouseId: 'a', lines: [{ productId: 'bolt', actualQty: '0.0000' }] },
  ]);
});

test.each(['isFirstArchived', 'isFirstDeleted'] as const)(
  'facts are never counted in the next warehouse: %s',
  async (change) => {
    const { result, server } = await open();
    act(() => result.current.count.facts.set({ bolt: '7' }));
    server[change] = true;
    await act(() => refresh(inventoryKeys.warehouses));
    await waitFor(() => expect(result.current.stock.activeWarehouses).toHaveLength(1));
    expect(result.current.stock.warehouseId).toBe('a');
    expect(result.current.count.facts.getValues()).toEqual({ bolt: '7' });
    act(() => result.current.count.facts.reset());
    expect(result.current.stock.warehouseId).toBe('b');
    expect(result.current.count.facts.getValues()).toEqual({});
  },
);

test('a look at another warehouse asks before typed facts are lost', async () => {
  const { result } = await open();
  act(() => result.current.count.facts.set({ bolt: '7' }));
  act(() => result.current.stock.selectWarehouse('a'));
  expect(useAlerts.getState().alerts).toEqual([]);
  act(() => result.current.stock.selectWarehouse('b'));
  expect(useAlerts.getState().alerts).toMatchObject([{ title: 'Закрыть без сохранения?' }]);
  expect(result.current.stock.warehouseId).toBe('a');
  expect(result.current.count.facts.getValues()).toEqual({ bolt: '7' });
});

test('a saved card keeps its values when the refetch fails, and other cards keep their typing', async () => {
  const { result, server, sent } = await open();
  const { cardTexts, saveM } = result.current.products;
  act(() => cardTexts.set({ 'bolt:retailPrice': ' ', 'bolt:name': 'Болт М8', 'nut:unit': 'кг' }));
  // A colleague has changed the unit meanwhile.
  server.products = [{ ...BOLT, unit: 'кг' }, NUT];
  server.failsAfterWrite = true;
  await act(() => saveM.mutateAsync(BOLT));
  const saved = { name: 'Болт М8', unit: 'кг', retailPrice: null, ...NO_PRICES };
  expect(sent()).toEqual([saved]);
  expect(result.current.stock.products).toMatchObject([saved, NUT]);
  expect(cardTexts.getValues()).toEqual({ 'nut:unit': 'кг' });
});

test('a barcode that only a colleague has seen is not replaced', async () => {
  const { result, server, sent } = await open();
  const generate = async () => {
    const [bolt = BOLT] = result.current.stock.products;
    await result.current.products.barcodeM.mutateAsync(bolt);
  };
  const labelled = { ...BOLT, primaryBarcode: '2000000000015' };
  server.products = [labelled, NUT];
  await act(() => expect(generate()).rejects.toThrow());
  expect(sent()).toEqual([]);
  await waitFor(() => expect(result.current.stock.products[0]).toEqual(labelled));
  await act(generate);
  expect(sent()).toHaveLength(1);
});

test('what was stored without a response is no unsaved text, and a newer one is not replaced unseen', async () => {
  const { result, server } = await open();
  const { cardTexts, saveM } = result.current.products;
  act(() =>
    cardTexts.set({ 'bolt:retailPrice': '12,5', 'bolt:name': 'Болт М6', 'nut:unit': 'кг' }),
  );
  server.losesResponses = true;
  server.productsAfterWrite = [{ ...BOLT, retailPrice: '12.50', name: 'Болт М8' }, NUT];
  await act(() => expect(saveM.mutateAsync(BOLT)).rejects.toThrow());
  await waitFor(() =>
    expect(cardTexts.getValues()).toEqual({ 'bolt:name': 'Болт М6', 'nut:unit': 'кг' }),
  );
  server.losesResponses = false;
  const [newer] = result.current.stock.products;
  await act(() => expect(saveM.mutateAsync(newer as typeof BOLT)).rejects.toThrow('«Болт М8»'));
});

test('a card goes from the typed text to the saved one without showing the old one between', async () => {
  const { result } = await open();
  const { cardTexts, saveM } = result.current.products;
  act(() => cardTexts.set({ 'bolt:name': 'Болт М8' }));
  const nameBehind: unknown[] = [];
  cardTexts.store.subscribe(({ edits }) => {
    if (!('bolt:name' in edits)) nameBehind.push(result.current.stock.products[0]?.name);
  });
  await act(() => saveM.mutateAsync(BOLT));
  expect(nameBehind[0]).toBe('Болт М8');
});

test('an old price typed back after a lost save outlasts the save of another product', async () => {
  const { result, server } = await open();
  const { cardTexts, saveM } = result.current.products;
  server.failsAfterWrite = true;
  server.losesResponses = true;
  act(() => cardTexts.set({ 'bolt:retailPrice': '7' }));
  await act(() => expect(saveM.mutateAsync(BOLT)).rejects.toThrow());
  act(() => cardTexts.set({ 'bolt:retailPrice': BOLT.retailPrice, 'nut:unit': 'кг' }));
  server.hasWritten = false;
  server.losesResponses = false;
  await act(() => saveM.mutateAsync(NUT));
  expect(result.current.stock.products).toMatchObject([BOLT, { ...NUT, unit: 'кг' }]);
  expect(cardTexts.getValues()).toEqual({ 'bolt:retailPrice': BOLT.retailPrice });
});

test('an old price typed back while its save runs outlasts other saves and openings', async () => {
  const { result, server } = await open();
  const { cardTexts, saveM } = result.current.products;
  const { until, release } = held();
  server.writesAfter = until;
  act(() => cardTexts.set({ 'bolt:retailPrice': '7' }));
  await act(async () => saveM.mutate(BOLT));
  act(() => cardTexts.set({ 'bolt:retailPrice': BOLT.retailPrice, 'nut:unit': 'кг' }));
  server.writesAfter = Promise.resolve();
  await act(() => saveM.mutateAsync(NUT));
  const second = (await open()).result.current.products.cardTexts;
  server.productsAfterWrite = [{ ...BOLT, retailPrice: '7.00' }, NUT];
  await release();
  const typed = { 'bolt:retailPrice': BOLT.retailPrice };
  expect([cardTexts.getValues(), second.getValues()]).toEqual([typed, typed]);
});

test('a text that another product’s save has brought is no unsaved one when its own response is lost', async () => {
  const { result, server } = await open();
  const { cardTexts, saveM } = result.current.products;
  const { until, release } = held();
  server.writesAfter = until;
  act(() => cardTexts.set({ 'bolt:retailPrice': '7', 'nut:unit': 'кг' }));
  await act(async () => saveM.mutate(BOLT));
  server.writesAfter = Promise.resolve();
  server.productsAfterWrite = [
    { ...BOLT, retailPrice: '7.00' },
    { ...NUT, unit: 'кг' },
  ];
  await act(() => saveM.mutateAsync(NUT));
  await waitFor(() =>
    expect(result.current.stock.products[0]).toMatchObject({ retailPrice: '7.00' }),
  );
  server.losesResponses = true;
  await release();
  await waitFor(() => expect(cardTexts.getValues()).toEqual({}));
});

test('an old price typed back while its save is refused is no change', async () => {
  const { result, server } = await open();
  const { cardTexts, saveM } = result.current.products;
  const { until, release } = held();
  server.writesAfter = until;
  server.refuses = true;
  act(() => cardTexts.set({ 'bolt:retailPrice': '7', 'nut:unit': 'кг' }));
  await act(async () => saveM.mutate(BOLT));
  act(() => cardTexts.set({ 'bolt:retailPrice': BOLT.retailPrice }));
  await release();
  await waitFor(() => expect(cardTexts.getValues()).toEqual({ 'nut:unit': 'кг' }));
});

test('what is counted stays in its warehouse when a colleague makes another one the default', async () => {
  const { result, server, sent } = await open();
  act(() => result.current.count.facts.set({ bolt: '7' }));
  server.defaultId = 'b';
  await act(() => refresh(inventoryKeys.warehouses));
  await waitFor(() => expect(result.current.stock.warehouses[1]?.isDefault).toBe(true));
  act(() => result.current.count.submitInventoryCount());
  await waitFor(() => expect(sent()).toMatchObject([{ warehouseId: 'a' }]));
});

test('a count is refused once for what a colleague has received unseen', async () => {
  const { result, server, sent } = await open();
  const submit = () => act(async () => result.current.count.submitInventoryCount());
  await waitFor(() => expect(result.current.count.accounted.get('bolt')).toBe('10'));
  const facts = { bolt: '9', nut: '3' };
  act(() => result.current.count.facts.set(facts));
  server.balances = [
    { productId: 'bolt', qty: '60' },
    { productId: 'nut', qty: '4' },
  ];
  // The refetch after the refusal fails.
  server.balanceReads = 1;
  await submit();
  await waitFor(() => expect(result.current.count.accounted.get('bolt')).toBe('60'));
  expect(result.current.count.countM.error).toMatch('Б, Г');
  expect(sent()).toEqual([]);
  expect(result.current.count.facts.getValues()).toEqual(facts);
  server.balanceReads = 1;
  await submit();
  await waitFor(() => expect(sent()).toHaveLength(1));
});

test('a count undoes no receipt that a refetch has brought since its fact was typed', async () => {
  const { result, server, sent } = await open();
  await waitFor(() => expect(result.current.count.accounted.get('bolt')).toBe('10'));
  act(() => result.current.count.facts.set({ bolt: '9' }));
  server.balances = [{ productId: 'bolt', qty: '60' }];
  await act(() => refresh(inventoryKeys.balances));
  act(() => result.current.count.facts.set({ nut: '3' }));
  await act(async () => result.current.count.submitInventoryCount());
  await waitFor(() => expect(result.current.count.countM.error).toMatch(/: Б$/));
  expect(sent()).toEqual([]);
});

test('a count undoes no own receipt since its fact was typed, and is not refused for an earlier one', async () => {
  const { result, server, sent } = await open();
  const receive = async (qty: string, booked: string) => {
    server.balances = [{ productId: 'bolt', qty: booked }];
    act(() => result.current.receipt.setProductId('bolt'));
    act(() => result.current.receipt.form.set({ qty }));
    await act(async () => result.current.receipt.onReceiptSubmit());
  };
  const count = async (fact: string) => {
    act(() => result.current.count.facts.set({ bolt: fact }));
    await act(async () => result.current.count.submitInventoryCount());
  };
  await waitFor(() => expect(result.current.count.accounted.get('bolt')).toBe('10'));
  act(() => result.current.count.facts.set({ bolt: '9' }));
  await receive('50,1', '60.1');
  await act(async () => result.current.count.submitInventoryCount());
  await waitFor(() => expect(result.current.count.countM.error).toMatch(/: Б$/));
  expect(sent()).toHaveLength(1);

  act(() => result.current.count.facts.reset());
  await receive('2,2', '62.3');
  await count('62');
  await waitFor(() => expect(sent()).toHaveLength(3));
});

test('a count without a response is not repeated unasked: goods may have been shipped since', async () => {
  const { result, server, sent } = await open();
  const submit = () => act(async () => result.current.count.submitInventoryCount());
  act(() => result.current.count.facts.set({ bolt: '7' }));
  server.losesResponses = true;
  await submit();
  await waitFor(() => expect(result.current.count.countM.isPending).toBe(false));
  await submit();
  await waitFor(() =>
    expect(useAlerts.getState().alerts).toMatchObject([{ title: 'Провести сверку ещё раз?' }]),
  );
  expect(sent()).toHaveLength(1);
});

test('a count works without the product that a colleague has deleted', async () => {
  const { result, server, sent } = await open();
  const submit = () => act(async () => result.current.count.submitInventoryCount());
  act(() => result.current.count.facts.set({ bolt: '7', nut: '3' }));
  server.refuses = true;
  server.products = server.products.filter(({ id }) => id !== 'bolt');
  await submit();
  await waitFor(() => expect(result.current.stock.products).toHaveLength(1));
  server.refuses = false;
  await submit();
  expect(sent().at(-1)).toMatchObject({ lines: [{ productId: 'nut' }] });
});

test('a refused receipt shows that its warehouse was deleted, and goes to no other', async () => {
  const { result, server, sent } = await open();
  const submit = async () => {
    act(() => result.current.receipt.form.set({ qty: '25' }));
    await act(async () => result.current.receipt.onReceiptSubmit());
  };
  act(() => result.current.receipt.setProductId('bolt'));
  server.refuses = true;
  server.isFirstDeleted = true;
  await submit();
  await waitFor(() => expect(result.current.receipt.warehouseId).toBe(''));
  await submit();
  expect(sent()).toHaveLength(1);
});

test('a count that waits for a receipt loses no fact, and is not refused for it', async () => {
  const { result, server, sent } = await open();
  const { until, release } = held();
  server.writesAfter = until;
  act(() => result.current.receipt.setProductId('bolt'));
  act(() => result.current.receipt.form.set({ qty: '25' }));
  await act(async () => result.current.receipt.onReceiptSubmit());
  act(() => result.current.count.facts.set({ nut: '7' }));
  await act(async () => result.current.count.submitInventoryCount());
  expect(sent()).toHaveLength(1);
  act(() => result.current.count.facts.set({ bolt: '3' }));
  expect(result.current.count.facts.getValues()).toEqual({ nut: '7' });
  server.balances = [{ productId: 'bolt', qty: '35' }];
  await release();
  await waitFor(() => expect(sent()).toHaveLength(2));
});

test('of two warehouses made the default one, the later tap wins', async () => {
  const first = held();
  const calls = fakeBackend(async ({ path }) => {
    if (path.endsWith('/a')) await first.until;
    return {};
  });
  const { result } = renderHookInApp(() => useWarehouseActions([]));
  const { updateM } = result.current;
  const patched = () => calls.filter(({ method }) => method === 'PATCH').map(({ path }) => path);
  await act(async () => updateM.mutate({ id: 'a', isDefault: true }));
  await act(async () => updateM.mutate({ id: 'b', isDefault: true }));
  expect(patched()).toEqual(['/inventory/warehouses/a']);
  await first.release();
  await waitFor(() => expect(patched()).toHaveLength(2));
});

test('an opening balance that a colleague has just entered is not entered again', async () => {
  const { result, server, sent } = await open();
  const submit = () => act(async () => result.current.receipt.onReceiptSubmit());
  act(() => result.current.receipt.setProductId('nut'));
  act(() => result.current.receipt.form.set({ qty: '25' }));
  await waitFor(() => expect(result.current.receipt.inStock).toBe('0'));
  server.balances = [{ productId: 'nut', qty: '25' }];
  await submit();
  await waitFor(() => expect(result.current.receipt.inStock).toBe('25'));
  expect(sent()).toEqual([]);
  await submit();
  await waitFor(() => expect(sent()).toHaveLength(1));
});

test('a receipt without a response is not booked a second time unasked', async () => {
  const { result, server, sent } = await open();
  const submit = () => act(async () => result.current.receipt.onReceiptSubmit());
  act(() => result.current.receipt.setProductId('bolt'));
  act(() => result.current.receipt.form.set({ qty: '25' }));
  server.losesResponses = true;
  await submit();
  await waitFor(() => expect(result.current.receipt.receiptM.isPending).toBe(false));
  // Also after a look at another warehouse, which empties the quantity.
  act(() => result.current.receipt.setWarehouseId('b'));
  act(() => result.current.receipt.setWarehouseId('a'));
  expect(result.current.receipt.form.getValues()).toEqual({ productId: 'bolt', qty: '' });
  act(() => result.current.receipt.form.set({ qty: '25' }));
  await submit();
  expect(sent()).toEqual([{ warehouseId: 'a', productId: 'bolt', qty: '25.0000' }]);
  expect(useAlerts.getState().alerts).toMatchObject([{ title: 'Оприходовать ещё раз?' }]);
});

test('a fact goes by the stock beside which it was typed, also after that was forgotten', async () => {
  const { result, server, sent } = await open();
  await waitFor(() => expect(result.current.count.accounted.get('bolt')).toBe('10'));
  act(() => result.current.count.facts.set({ bolt: '9' }));
  server.balances = [{ productId: 'bolt', qty: '60' }];
  server.balanceReads = 0;
  await act(() => queryClient.resetQueries({ queryKey: inventoryKeys.balances }));
  await waitFor(() => expect(result.current.stock.balancesQ.isError).toBe(true));
  server.balanceReads = Number.POSITIVE_INFINITY;
  await act(() => refresh(inventoryKeys.balances));
  await waitFor(() => expect(result.current.count.accounted.get('bolt')).toBe('60'));
  await act(async () => result.current.count.submitInventoryCount());
  await waitFor(() => expect(result.current.count.countM.error).toMatch(/: Б$/));
  expect(sent()).toEqual([]);
});

test('a count goes on where the stock is opened a second time, and outlives that screen', async () => {
  const { result } = await open();
  act(() => result.current.count.facts.set({ bolt: '9' }));
  const second = await open();
  expect(second.result.current.count.facts.getValues()).toEqual({ bolt: '9' });
  act(() => second.result.current.count.facts.set({ nut: '4' }));
  second.unmount();
  await act(async () => result.current.count.submitInventoryCount());
  const lines = [
    { productId: 'bolt', actualQty: '9.0000' },
    { productId: 'nut', actualQty: '4.0000' },
  ];
  expect(second.sent()).toEqual([{ warehouseId: 'a', lines }]);
});

test('a receipt goes on where the stock is opened a second time, and is booked once', async () => {
  const first = (await open()).result;
  act(() => first.current.receipt.setProductId('nut'));
  act(() => first.current.receipt.setWarehouseId('b'));
  act(() => first.current.receipt.setWarehouseId('a'));
  expect(first.current.receipt.productId).toBe('nut');
  act(() => first.current.receipt.setProductId('bolt'));
  act(() => first.current.receipt.form.set({ qty: '25' }));
  const second = await open();
  const { receipt } = second.result.current;
  await act(async () => receipt.onReceiptSubmit());
  await waitFor(() => expect(first.current.receipt.form.getValues().qty).toBe(''));
  expect(second.sent()).toEqual([{ warehouseId: 'a', productId: 'bolt', qty: '25.0000' }]);
  expect(second.result.current.receipt.productId).toBe('bolt');
});

test('a count outlives the end of the app, with the stock beside which it was typed', async () => {
  const key = 'inventory-count-v1::a';
  const first = await open();
  act(() => first.result.current.count.facts.set({ bolt: '9', nut: '4' }));
  const left = deviceKnown(key) ?? '';
  first.unmount();
  expect(deviceKnown(key)).toBeFalsy();
  await deviceSet(key, left);

  const { result, server, sent } = await open();
  const { count } = result.current;
  expect(count.facts.getValues()).toEqual({ bolt: '9', nut: '4' });
  server.balances = [{ productId: 'bolt', qty: '60' }];
  await act(async () => count.submitInventoryCount());
  await waitFor(() => expect(result.current.count.countM.error).toMatch(/: Б$/));
  act(() => result.current.count.facts.set({ bolt: '59' }));
  await act(async () => result.current.count.submitInventoryCount());
  await waitFor(() => expect(sent()).toHaveLength(1));
  await waitFor(() => expect(deviceKnown(key)).toBeFalsy());
});

test('a colleague’s new name of a warehouse is replaced only by the second save', async () => {
  const calls = fakeBackend(({ method }) => ({
    body: method === 'GET' ? [{ id: 'a', name: 'Северный' }] : {},
  }));
  const { result } = renderHookInApp(() =>
    useWarehouseActions([{ id: 'a', code: 'A', name: 'Склад' }]),
  );
  act(() => result.current.names.set({ a: 'Южный' }));
  const save = () =>
    act(() =>
      result.current.updateM
        .mutateAsync({ id: 'a', name: 'Южный' })
        .catch(({ message }) => message),
    );
  expect(await save()).toMatch('название склада: «Северный»');
  await save();
  expect(calls.filter(({ method }) => method === 'PATCH')).toMatchObject([
    { body: { name: 'Южный' } },
  ]);
});
