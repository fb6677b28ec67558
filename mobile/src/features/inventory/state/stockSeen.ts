import { listBalances, type Product, type StockBalanceRow } from '@/api/inventory/stock';
import { ChangedMeanwhileError } from '@/data/layOver';
import type { Form } from '@/data/useRecordForm';
import { asItems } from '@/lib/asItems';
import { queryClient } from '@/lib/queryClient';
import { deviceKnownJson, deviceRemove, deviceSet } from '@/platform/deviceStorage';
import { createSessionStore } from '@/session/sessionStore';
import { inventoryKeys } from '../inventoryKeys';
import { balanceProductId, balanceQtyByProductId } from '../inventoryReceiptOptions';
import { parseInventoryQty, toDecimalText } from '../quantities';
import type { RowTexts } from '../RowTextField';

/** By warehouse and product: the stock beside which a fact was typed. */
const useStockSeen = createSessionStore<Record<string, number | undefined>>(() => ({}));
const keyOf = (warehouseId: string, productId: string) => `${warehouseId}/${productId}`;

export const noteStock = (warehouseId: string, productId: string, qty: number) =>
  useStockSeen.setState({ [keyOf(warehouseId, productId)]: qty });

/** Whose count it is: the next company has other warehouses. */
type Counter = { companyId?: string | null; userId?: string };
const lastCountKey = ({ companyId, userId }: Counter) =>
  `inventory-count-v1:${companyId}/${userId}`;

/** The warehouse of a count that was left half typed. */
export const countedWarehouseId = (counter: Counter) =>
  (deviceKnownJson(lastCountKey(counter)) as string | undefined) ?? '';

/** The stores that write themselves down. A count that is being sent outlives its screen. */
const keptCounts = new WeakSet<object>();

/**
 * A count takes hours, and Android may end the app meanwhile. Its facts are there again afterwards,
 * with the stock beside which they were typed.
 */
export function keepCount(counter: Counter, warehouseId: string, { store, set }: Form<RowTexts>) {
  if (!warehouseId || keptCounts.has(store)) return;
  keptCounts.add(store);
  const key = `inventory-count-v1:${counter.userId ?? ''}:${warehouseId}`;
  const left = deviceKnownJson(key) as Record<string, [text: string, stock: number]> | undefined;
  for (const [id, [text, stock]] of Object.entries(left ?? {})) {
    set({ [id]: text });
    noteStock(warehouseId, id, stock);
  }
  store.subscribe(({ edits }) => {
    const seen = useStockSeen.getState();
    const typed = Object.entries(edits).filter(([, text]) => text);
    const facts = typed.map(([id, text]) => [id, [text, seen[keyOf(warehouseId, id)]]]);
    if (facts.length === 0) {
      void deviceRemove(key);
      void deviceRemove(lastCountKey(counter));
    } else {
      void deviceSet(key, JSON.stringify(Object.fromEntries(facts)));
      void deviceSet(lastCountKey(counter), JSON.stringify(warehouseId));
    }
  });
}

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
