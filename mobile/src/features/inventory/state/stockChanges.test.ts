import { fakeBackend } from '@test/fakeBackend';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { refresh } from '@/lib/queryClient';
import { inventoryKeys } from '../inventoryKeys';
import { cardTextsOf } from './productTexts';
import { useCount } from './useCount';
import { useProductActions } from './useProductActions';
import { useStock } from './useStock';

const BOLT = { id: 'bolt', sku: 'Б', name: 'Болт', unit: 'шт', retailPrice: '5.00' };
const NUT = { id: 'nut', sku: 'Г', name: 'Гайка', unit: 'шт' };

async function open() {
  const server = { isFirstArchived: false, areProductsDown: false };
  const calls = fakeBackend(({ method, path }) => {
    if (method !== 'GET') return {};
    if (path.startsWith('/inventory/warehouses')) {
      return {
        body: [
          { id: 'a', code: 'A', name: 'A', isArchived: server.isFirstArchived },
          { id: 'b', code: 'B', name: 'B' },
        ],
      };
    }
    if (path !== '/inventory/products') return { body: [] };
    return server.areProductsDown ? { status: 500 } : { body: [BOLT, NUT] };
  });
  const { result } = renderHookInApp(() => {
    const stock = useStock('');
    return { stock, count: useCount(stock), products: useProductActions(stock.warehouseId) };
  });
  await waitFor(() =>
    expect([result.current.stock.warehouseId, result.current.stock.products.length]).toEqual([
      'a',
      2,
    ]),
  );
  return {
    result,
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

test('a count does not move to the next warehouse when its own is archived', async () => {
  const { result, server } = await open();
  act(() => result.current.count.facts.set({ bolt: '7' }));
  server.isFirstArchived = true;
  await act(() => refresh(inventoryKeys.warehouses));
  await waitFor(() => expect(result.current.stock.warehouseId).toBe('b'));
  expect(result.current.count.facts.getValues()).toEqual({});
});

test('a saved card keeps its values when the refetch fails, and other cards keep their typing', async () => {
  const { result, server, sent } = await open();
  act(() =>
    result.current.products.cardTexts.set({
      'bolt:retailPrice': ' ',
      'bolt:name': 'Болт М8',
      'nut:unit': 'кг',
    }),
  );
  server.areProductsDown = true;
  await act(() => result.current.products.saveM.mutateAsync(BOLT));
  expect(sent()).toMatchObject([{ name: 'Болт М8', unit: 'шт', retailPrice: null }]);
  const { stock, products } = result.current;
  expect(
    stock.products.map((one) => cardTextsOf(one, products.cardTexts.getValues())),
  ).toMatchObject([
    { name: 'Болт М8', retailPrice: '' },
    { name: 'Гайка', unit: 'кг' },
  ]);
});
