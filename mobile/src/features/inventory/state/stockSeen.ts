import { listBalances, type Product, type StockBalanceRow } from '@/api/inventory/stock';
import { ChangedMeanwhileError } from '@/data/layOver';
import { asItems } from '@/lib/asItems';
import { queryClient } from '@/lib/queryClient';
import { createSessionStore } from '@/session/sessionStore';
import { inventoryKeys } from '../inventoryKeys';
import { balanceProductId, balanceQtyByProductId } from '../inventoryReceiptOptions';
import { parseInventoryQty, toDecimalText } from '../quantities';

/** By warehouse and product: the stock beside which a fact was typed. */
const useStockSeen = createSessionStore<Record<string, number | undefined>>(() => ({}));
const keyOf = (warehouseId: string, productId: string) => `${warehouseId}/${productId}`;

export const noteStock = (warehouseId: string, productId: string, qty: number) =>
  useStockSeen.setState({ [keyOf(warehouseId, productId)]: qty });

/** Shown at once, too: while the refetch is slow or fails, the same change would be refused again. */
export async function readStock(warehouseId: string) {
  const rows = await listBalances(warehouseId);
  queryClient.setQueryData(inventoryKeys.balancesOf(warehouseId), rows);
  const stored = balanceQtyByProductId(asItems(rows));
  return (productId: string) => parseInventoryQty(stored.get(productId));
}

export const stockMoved = (products: readonly Product[]) =>
  // A long list is cut off at its end.
  new ChangedMeanwhileError(
    `Остаток только что изменился. Проверьте его и повторите: ${products.map(({ sku }) => sku).join(', ')}`,
  );

/** A fact replaces what is booked, with all that has been received or shipped since it was typed. */
export async function checkFacts(
  warehouseId: string,
  facts: ReadonlyMap<string, number>,
  products: readonly Product[],
) {
  const stockOf = await readStock(warehouseId);
  const seen = useStockSeen.getState();
  const moved = products.filter(({ id }) => {
    const before = seen[keyOf(warehouseId, id)];
    return facts.has(id) && before !== undefined && ![before, facts.get(id)].includes(stockOf(id));
  });
  for (const { id } of moved) noteStock(warehouseId, id, stockOf(id));
  if (moved.length > 0) throw stockMoved(moved);
}

/**
 * Shows the user's own change of the stock at once. A fact typed before its refetch arrives would be
 * refused for it.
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
