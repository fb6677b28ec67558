import type { Product, ProductGroup, StockBalanceRow, Warehouse } from '@/api/inventory/stock';
import { INVENTORY_CATALOG_UNGROUPED_ID } from '@/uiPreferences/inventoryCatalogPrefs';
import { formatQty, isNonZeroInventoryQty } from '../quantities';

export const INVENTORY_UNGROUPED_LABEL = 'Без группы';

export type InventoryCatalogTreeInput = {
  warehouses: readonly Pick<Warehouse, 'id' | 'code' | 'name'>[];
  groups: readonly Pick<ProductGroup, 'id' | 'name' | 'sortOrder'>[];
  products: readonly Product[];
  balanceQtyByWhProduct: ReadonlyMap<string, string>;
  /** Also zero quantities, and products without stock under their default warehouse. */
  includeZero: boolean;
  /** Empty or absent for all, unless `warehouseId` is given. */
  warehouseIds?: readonly string[];
  warehouseId?: string | null;
  /** Empty or absent for all. */
  groupIds?: readonly string[] | null;
  /** Leaves services out; true by default. */
  productsOnly?: boolean;
};

export type InventoryCatalogTreeLine = {
  productId: string;
  name: string;
  sku: string;
  unit: string;
  qty: string;
  qtyFormatted: string;
  primaryBarcode: string | null;
};

export type InventoryCatalogTreeGroup = {
  /** Null for the products without a group. */
  groupId: string | null;
  groupName: string;
  lines: InventoryCatalogTreeLine[];
};

export type InventoryCatalogTreeWarehouse = {
  warehouseId: string;
  warehouseCode: string;
  warehouseName: string;
  groups: InventoryCatalogTreeGroup[];
};

/** Ignores case and accents. Call it once per sort: making a collator is slow. */
export const russianOrder = () => new Intl.Collator('ru', { sensitivity: 'base' }).compare;

export const balanceKey = (warehouseId: string, productId: string) => `${warehouseId}:${productId}`;

export function balanceMapFromStockRows(rows: readonly StockBalanceRow[]): Map<string, string> {
  const balances = new Map<string, string>();
  for (const row of rows) {
    const warehouseId = row.warehouseId ?? row.warehouse?.id;
    const productId = row.productId ?? row.product?.id;
    if (warehouseId && productId)
      balances.set(balanceKey(warehouseId, productId), String(row.qty ?? '0'));
  }
  return balances;
}

/**
 * The filter without the groups of other warehouses and those that were deleted, which would leave
 * the catalog empty.
 */
export const listedGroupIds = (groupIds: readonly string[], groups: readonly { id: string }[]) =>
  groupIds.filter(
    (id) => id === INVENTORY_CATALOG_UNGROUPED_ID || groups.some((group) => group.id === id),
  );

function linesOf(
  product: Product,
  warehouseId: string,
  input: InventoryCatalogTreeInput,
): InventoryCatalogTreeLine[] {
  const stored = input.balanceQtyByWhProduct.get(balanceKey(warehouseId, product.id));
  const isListed =
    stored === undefined
      ? input.includeZero && product.defaultWarehouseId === warehouseId
      : input.includeZero || isNonZeroInventoryQty(stored);
  if (!isListed) return [];
  const { id: productId, name, sku, unit, primaryBarcode = null } = product;
  const qty = stored ?? '0';
  return [{ productId, name, sku, unit, qty, qtyFormatted: formatQty(qty) || '0', primaryBarcode }];
}

/** Warehouse > group > product line, without empty branches. */
export function buildInventoryCatalogTree(
  input: InventoryCatalogTreeInput,
): InventoryCatalogTreeWarehouse[] {
  const { warehouseIds, warehouseId, groupIds, productsOnly = true } = input;
  const compare = russianOrder();
  const showsWarehouse = (id: string) =>
    warehouseIds?.length ? warehouseIds.includes(id) : !warehouseId || id === warehouseId;
  const showsGroup = (id: string | null | undefined) =>
    !groupIds?.length || groupIds.includes(id || INVENTORY_CATALOG_UNGROUPED_ID);

  const products = input.products
    .filter(
      ({ itemType, groupId }) => !(productsOnly && itemType === 'service') && showsGroup(groupId),
    )
    .sort((a, b) => compare(a.name, b.name));
  const buckets = new Map<string | null, Product[]>();
  for (const product of products) {
    const bucket = buckets.get(product.groupId || null);
    if (bucket) bucket.push(product);
    else buckets.set(product.groupId || null, [product]);
  }
  const groups = [
    ...[...input.groups].sort((a, b) => a.sortOrder - b.sortOrder || compare(a.name, b.name)),
    { id: null, name: INVENTORY_UNGROUPED_LABEL },
  ];

  return input.warehouses
    .filter(({ id }) => showsWarehouse(id))
    .sort((a, b) => compare(a.code, b.code) || compare(a.name, b.name))
    .map((warehouse) => ({
      warehouseId: warehouse.id,
      warehouseCode: warehouse.code,
      warehouseName: warehouse.name,
      groups: groups
        .map(({ id, name }) => ({
          groupId: id,
          groupName: name,
          lines: (buckets.get(id) ?? []).flatMap((product) =>
            linesOf(product, warehouse.id, input),
          ),
        }))
        .filter(({ lines }) => lines.length > 0),
    }))
    .filter((warehouse) => warehouse.groups.length > 0);
}
