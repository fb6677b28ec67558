import { listBalances, type Product, type StockBalanceRow } from '@/api/inventory/stock';
import { ChangedMeanwhileError } from '@/data/layOver';
import { asItems } from '@/lib/asItems';
import { queryClient } from '@/lib/queryClient';
import { inventoryKeys } from '../inventoryKeys';
import { balanceQtyByProductId } from '../inventoryReceiptOptions';
import { parseInventoryQty } from '../quantities';

/** For what the user enters by the stock in sight: a colleague may have received or shipped since. */
export async function assertStockSeen(
  warehouseId: string,
  productIds: readonly string[],
  products: readonly Product[],
) {
  const key = inventoryKeys.balancesOf(warehouseId);
  const shown = queryClient.getQueryData<StockBalanceRow[]>(key);
  if (!shown) return;
  const seen = balanceQtyByProductId(asItems(shown));
  const booked = balanceQtyByProductId(asItems(await listBalances(warehouseId)));
  const moved = productIds.find(
    (id) => parseInventoryQty(seen.get(id)) !== parseInventoryQty(booked.get(id)),
  );
  if (moved === undefined) return;
  const { sku = '' } = products.find(({ id }) => id === moved) ?? {};
  throw new ChangedMeanwhileError(
    `Остаток ${sku} только что изменился. Проверьте его и повторите.`,
  );
}
