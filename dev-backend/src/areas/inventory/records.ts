import type * as api from '@/api/inventoryApi';
import { Collection } from '../../core/store';

export type Warehouse = Required<Omit<api.Warehouse, 'id'>>;
export type Product = Required<Omit<api.Product, 'id'>>;

/** A balance is the sum of its moves. */
type StockMove = {
  warehouseId: string;
  productId: string;
  /** Negative for what leaves the warehouse. */
  qty: number;
};

export type ShipmentLine = {
  id: string;
  /** Null on an outside line that nobody has mapped yet. */
  productId: string | null;
  warehouseId: string | null;
  externalSku: string | null;
  nameSnapshot: string | null;
  unitSnapshot: string | null;
  quantity: number;
  /** Includes VAT. */
  unitPrice: number | null;
};

export type Shipment = Pick<
  api.Shipment,
  'documentDate' | 'status' | 'shipmentType' | 'vatRate' | 'warehouseId'
> & {
  counterpartyId: string;
  dealId: string | null;
  legalEntityId: string | null;
  note: string | null;
  externalDocNumber: string | null;
  importPayload: { fileName: string; ocrConfidence: number } | null;
  lines: ShipmentLine[];
};

export const shipments = new Collection<Shipment>();
export const productGroups = new Collection<Omit<api.ProductGroup, 'id'>>();
export const warehouses = new Collection<Warehouse>();
export const products = new Collection<Product>();
export const stockMoves = new Collection<StockMove>();

export const defaultWarehouse = (company: { id: string }) =>
  warehouses.of(company).find('isDefault', true);

/** The fields of a new product besides its SKU and name. */
export const productDefaults = (company: { id: string }): Omit<Product, 'sku' | 'name'> => ({
  unit: 'шт',
  primaryBarcode: null,
  groupId: null,
  itemType: 'product',
  defaultWarehouseId: defaultWarehouse(company)?.id ?? null,
  reorderLevel: null,
  purchasePrice: null,
  markupPercent: null,
  retailPrice: null,
});

/** A product's stock in one warehouse or in all, rounded to four decimals to drop float noise. */
export function stockOf(company: { id: string }, productId: string, warehouseId?: string) {
  const total = stockMoves
    .of(company)
    .where('productId', productId)
    .filter((move) => !warehouseId || move.warehouseId === warehouseId)
    .reduce((sum, { qty }) => sum + qty, 0);
  return Math.round(total * 10_000) / 10_000;
}

/** The n-th EAN-13 code of the range that is reserved for in-house use. */
export function ean13(n: number) {
  const digits = `20${String(n).padStart(10, '0')}`;
  const sum = [...digits].reduce((all, digit, i) => all + Number(digit) * (i % 2 ? 3 : 1), 0);
  return `${digits}${(10 - (sum % 10)) % 10}`;
}
