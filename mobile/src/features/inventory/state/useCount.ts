import { useMemo } from 'react';
import { runInventoryAdjustment } from '@/api/inventory/stock';
import { askToRepeat } from '@/data/createOnce';
import { useAction } from '@/data/useAction';
import { writeInTurn } from '@/data/writes';
import { notifyError, notifySuccess } from '@/toast';
import { useAskOnBack } from '@/uiVisibility';
import { refusalOr } from '../apiErrMsg';
import { balanceQtyByProductId } from '../inventoryReceiptOptions';
import { readTypedNumber, toDecimalText } from '../quantities';
import { assertStockSeen, cacheStock } from './assertStockSeen';
import { refetchChoices } from './refetchChoices';
import type { Stock } from './useStock';

type CountLine = { productId: string; actualQty: string };

export function useCount(stock: Stock) {
  const { warehouseId, products, balanceRows, balancesQ, countRecord: record, facts } = stock;
  useAskOnBack(facts);
  const accounted = useMemo(() => balanceQtyByProductId(balanceRows), [balanceRows]);

  const countM = useAction(
    async (lines: CountLine[]) => {
      // The form is locked while this waits for a receipt, or what is typed next would be lost.
      await facts.submit(() =>
        writeInTurn(
          ['balance', warehouseId],
          async () => {
            // A fact replaces what is booked.
            const counted = new Map(lines.map((line) => [line.productId, Number(line.actualQty)]));
            await assertStockSeen(warehouseId, [...counted.keys()], products);
            await runInventoryAdjustment({ warehouseId, lines }).catch(refetchChoices);
            const changed = products.filter(({ id }) => counted.has(id));
            cacheStock(warehouseId, changed, (before, id) => counted.get(id) ?? before);
          },
          { changes: [] },
        ),
      );
      notifySuccess('Сверка проведена');
    },
    { record, changes: ['balance'], errorText: refusalOr('Не удалось провести сверку') },
  );
  const submitInventoryCount = () => {
    const typed = facts.getValues();
    const lines: CountLine[] = [];
    for (const { id, sku } of products) {
      const text = typed[id]?.trim();
      if (!text) continue;
      const qty = readTypedNumber(text);
      if (!(qty >= 0)) return notifyError(`Некорректное количество для ${sku}`);
      lines.push({ productId: id, actualQty: toDecimalText(qty) });
    }
    if (lines.length === 0) notifyError('Укажите факт хотя бы по одной позиции');
    else {
      // Beside the facts must stand what the warehouse holds by now.
      if (facts.isUnanswered()) void balancesQ.refetch();
      askToRepeat(
        facts,
        'Провести сверку',
        'На прошлую сверку сервер не ответил, но мог её провести. Повторная отменит всё, что с тех пор отгрузили или приняли: сначала сравните «Учёт» и «Факт».',
        () => countM.mutate(lines),
      );
    }
  };

  return { facts, accounted, countM, submitInventoryCount };
}
