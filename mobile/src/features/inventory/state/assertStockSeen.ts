import { listBalances, type Product, type StockBalanceRow } from '@/api/inventory/stock';
import { ChangedMeanwhileError } from '@/data/layOver';
import { asItems } from '@/lib/asItems';
import { queryClient } from '@/lib/queryClient';
import { inventoryKeys } from '../inventoryKeys';
import { balanceProductId, balanceQtyByProductId } from '../inventoryReceiptOptions';
import { parseInventoryQty, toDecimalText } from '../quantities';

/** For what the user enters by the stock in sight: a colleague may have received or shipped since. */
export async function assertStockSeen(
  warehouseId: string,
  productIds: readonly string[],
  products: readonly Product[],
) {
  const key = inventoryKeys.balancesOf(warehouseId);
  const shown = queryClient.getQueryData<StockBalanceRow[]>(key);
  if (!shown) return;
  const stored = await listBalances(warehouseId);
  // While the refetch is slow or fails, the same change would be refused again.
  queryClient.setQueryData(key, stored);
  const seen = balanceQtyByProductId(asItems(shown));
  const booked = balanceQtyByProductId(asItems(stored));
  const moved = productIds.filter(
    (id) => parseInventoryQty(seen.get(id)) !== parseInventoryQty(booked.get(id)),
  );
  if (moved.length === 0) return;
  const skus = products.filter(({ id }) => moved.includes(id)).map(({ sku }) => sku);
  // A long list is cut off at its end.
  throw new ChangedMeanwhileError(
    `Остаток только что изменился. Проверьте его и повторите: ${skus.join(', ')}`,
  );
}

/**
 * Shows the user's own change of the stock at once. Before its refetch arrives, the next check would
 * take it for a colleague's.
 */
export const cacheStock = (
  warehouseId: string,
  products: readonly Product[],
  change: (qty: number, productId: string) => number,
) =>
  queryClient.setQueryData<StockBalanceRow[]>(inventoryKeys.balancesOf(warehouseId), (stored) => {
    if (!stored) return stored;
    const rows = new Map(asItems(stored).map((row) => [balanceProductId(row), row]));
    for (const { id, sku } of products) {
      const row = rows.get(id);
      const qty = toDecimalText(change(parseInventoryQty(row?.qty), id));
      rows.set(id, { warehouseId, product: { id, sku }, ...row, qty });
    }
    return [...rows.values()];
  });
