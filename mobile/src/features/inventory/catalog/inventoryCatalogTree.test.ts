import type { Product } from '@/api/inventory/stock';
import {
  balanceMapFromStockRows,
  buildInventoryCatalogTree,
  type InventoryCatalogTreeInput,
} from './inventoryCatalogTree';

const product = (name: string, more: Partial<Product> = {}) => ({
  id: name,
  sku: name,
  name,
  unit: 'шт',
  ...more,
});
const stock = (productId: string, qty: string, warehouseId = 'a') => ({
  warehouseId,
  productId,
  qty,
});

const input: InventoryCatalogTreeInput = {
  warehouses: [
    { id: 'b', code: 'b-2', name: '' },
    { id: 'a', code: 'A-1', name: '' },
  ],
  groups: [{ id: 'g', name: 'Крепёж', sortOrder: 1e9 }],
  products: [
    product('цемент'),
    product('Болт', { groupId: 'g' }),
    product('Гипс'),
    product('Новый', { defaultWarehouseId: 'b' }),
    product('Чужой', { groupId: 'missing' }),
    product('Доставка', { itemType: 'service' }),
  ],
  balanceQtyByWhProduct: balanceMapFromStockRows([
    stock('цемент', '-2'),
    stock('Гипс', '5'),
    stock('Гипс', '0.0000'),
    stock('Чужой', '1'),
    stock('Доставка', '1'),
    stock('Болт', '3'),
    { warehouse: { id: 'b' }, product: { id: 'Болт' }, qty: 1 },
  ]),
  includeZero: false,
};

test.each<[Partial<InventoryCatalogTreeInput>, string[]]>([
  [{}, ['A-1 Крепёж: Болт', 'A-1 Без группы: цемент', 'b-2 Крепёж: Болт']],
  [
    { includeZero: true, groupIds: ['__ungrouped__'] },
    ['A-1 Без группы: Гипс, цемент', 'b-2 Без группы: Новый'],
  ],
  [
    { productsOnly: false, warehouseIds: [], warehouseId: 'a' },
    ['A-1 Крепёж: Болт', 'A-1 Без группы: Доставка, цемент'],
  ],
  [{ groupIds: ['missing'] }, []],
])('the tree with %j', (filters, outline) => {
  const tree = buildInventoryCatalogTree({ ...input, ...filters });
  expect(
    tree.flatMap(({ warehouseCode, groups }) =>
      groups.map(
        ({ groupName, lines }) =>
          `${warehouseCode} ${groupName}: ${lines.map(({ name }) => name).join(', ')}`,
      ),
    ),
  ).toEqual(outline);
});
