import { useMemo } from 'react';
import { russianOrder } from '../catalog/inventoryCatalogTree';
import { balanceProductId } from '../inventoryReceiptOptions';
import { formatQty } from '../quantities';
import type { Stock } from './useStock';

export type BalanceLine = {
  key: string;
  sku: string;
  name: string;
  quantity: string;
  warehouseCode: string;
};

/** The stock rows of the selected warehouse by SKU. They are sorted only while they show. */
export function useBalanceLines(
  { balanceRows, products, productsQ, activeWarehouses }: Stock,
  isShown: boolean,
) {
  const hasRows = isShown && !productsQ.isLoading && activeWarehouses.length > 0;
  return useMemo((): BalanceLine[] => {
    if (!hasRows) return [];
    const compare = russianOrder();
    const productById = new Map(products.map((product) => [product.id, product]));
    return [...balanceRows]
      .sort((a, b) => compare(a.product?.sku ?? '', b.product?.sku ?? ''))
      .map((row, index) => {
        const product = productById.get(balanceProductId(row));
        const warehouseId = row.warehouseId ?? row.warehouse?.id;
        return {
          key: String(index),
          sku: row.product?.sku ?? '?',
          name: product?.name ?? '',
          quantity: `${formatQty(row.qty)} ${product?.unit ?? ''}`.trim(),
          warehouseCode:
            row.warehouse?.code ??
            activeWarehouses.find(({ id }) => id === warehouseId)?.code ??
            '',
        };
      });
  }, [hasRows, balanceRows, products, activeWarehouses]);
}
