/*
 * Manages warehouses, product groups and products, reads stock balances, and records receipts and
 * counts. Quantities, prices and levels are sent as texts. The delete calls drop the response, so
 * success shows only as a promise that does not reject. A warehouse can also be archived, which
 * unlike deletion has a call that reverses it.
 */
import { apiPostJsonBlobWithMeta, apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';

export type Warehouse = {
  id: string;
  code: string;
  name: string;
  isDefault?: boolean | null;
  isArchived?: boolean | null;
};

export type ProductGroup = {
  id: string;
  name: string;
  kind: string;
  sortOrder: number;
  warehouseId: string;
};

/** Prices and levels are decimal texts with a point. */
export type ProductPrices = {
  reorderLevel: string | null;
  purchasePrice: string | null;
  markupPercent: string | null;
  retailPrice: string | null;
};

/**
 * Prices may be missing as well as null when read, while ProductUpdateBody demands all of them, so
 * undefined has to become null before a product is sent back.
 */
export type Product = {
  id: string;
  sku: string;
  name: string;
  unit: string;
  primaryBarcode?: string | null;
  groupId?: string | null;
  /** "service" has no stock; everything else is goods. */
  itemType?: string | null;
  defaultWarehouseId?: string | null;
} & Partial<ProductPrices>;

type ProductUpdateBody = { name: string; unit: string } & ProductPrices;

/**
 * The sku is given at creation; the update body has no field for it.
 */
type ProductCreateBody = { sku: string } & ProductUpdateBody;

/**
 * The ids may come directly or inside the nested objects, and the quantity as a text or a number,
 * so a reader has to accept "5" and 5 alike.
 */
export type StockBalanceRow = {
  warehouseId?: string | null;
  warehouse?: { id: string; code?: string | null } | null;
  productId?: string | null;
  product?: { id: string; sku?: string | null } | null;
  qty?: string | number | null;
};

/**
 * The flag is written out by hand so that false sends nothing instead of includeArchived=false;
 * the empty text leaves the path bare.
 */
export const listWarehouses = (options: { includeArchived?: boolean } = {}) =>
  apiRequest<Warehouse[]>(
    withQuery('/inventory/warehouses', options.includeArchived ? 'includeArchived=true' : ''),
    'GET',
  );

export const createWarehouse = (body: { code: string; name: string; isDefault: boolean }) =>
  apiRequest('/inventory/warehouses', 'POST', body);

/**
 * The id is required in the body as well as in the path, and the two have to be the same.
 */
export const updateWarehouse = (
  id: string,
  body: { id: string; name?: string; isDefault?: boolean },
) => apiRequest(path`/inventory/warehouses/${id}`, 'PATCH', body);

export const archiveWarehouse = (id: string) =>
  apiRequest(path`/inventory/warehouses/${id}/archive`, 'POST', {});

export const unarchiveWarehouse = (id: string) =>
  apiRequest(path`/inventory/warehouses/${id}/unarchive`, 'POST', {});

/**
 * Awaited before the result is dropped, so that a refused deletion still rejects.
 */
export const deleteWarehouse = async (id: string): Promise<void> =>
  void (await apiRequest(path`/inventory/warehouses/${id}`, 'DELETE'));

export const listProductGroups = (warehouseId?: string) =>
  apiRequest<ProductGroup[]>(
    withQuery('/inventory/product-groups', query({ warehouseId }, 'warehouseId')),
    'GET',
  );

export const createProductGroup = (body: { warehouseId: string; name: string; kind: string }) =>
  apiRequest('/inventory/product-groups', 'POST', body);

export const deleteProductGroup = async (id: string): Promise<void> =>
  void (await apiRequest(path`/inventory/product-groups/${id}`, 'DELETE'));

export const listProducts = () => apiRequest<Product[]>('/inventory/products', 'GET');

export const createProduct = (body: ProductCreateBody) =>
  apiRequest('/inventory/products', 'POST', body);

export const updateProduct = (id: string, body: ProductUpdateBody) =>
  apiRequest(path`/inventory/products/${id}`, 'PATCH', body);

export const deleteProduct = async (id: string): Promise<void> =>
  void (await apiRequest(path`/inventory/products/${id}`, 'DELETE'));

export const generateProductBarcode = (id: string) =>
  apiRequest<{ barcode: string }>(path`/inventory/products/${id}/generate-barcode`, 'POST', {});

/**
 * An empty or missing id asks for the balances of all warehouses.
 */
export const listBalances = (warehouseId?: string) =>
  apiRequest<StockBalanceRow[]>(
    withQuery('/inventory/balances', query({ warehouseId }, 'warehouseId')),
    'GET',
  );

/** The counted quantities; the backend works out the differences. */
export const runInventoryAdjustment = (body: {
  warehouseId: string;
  /**
   * The quantity found, not the change: with 10 on record and 8 counted, "8" is sent and the
   * backend arrives at the difference of 2.
   */
  lines: { productId: string; actualQty: string }[];
}) => apiRequest('/inventory/inventory-adjustment', 'POST', body);

/**
 * Takes a single product, so a delivery of three products needs three requests, each of which can
 * fail on its own.
 */
export const createInventoryReceipt = (body: {
  warehouseId: string;
  productId: string;
  qty: string;
}) => apiRequest('/inventory/inventory-receipt', 'POST', body);

/** `warehouseIds` null means all warehouses. */
export const exportPriceList = (body: { format: 'pdf' | 'xlsx'; warehouseIds: string[] | null }) =>
  apiPostJsonBlobWithMeta('/inventory/price-list/export', body);
