import { useEffect, useEffectEvent, useMemo } from 'react';
import { runInventoryAdjustment } from '@/api/inventory/stock';
import { askToRepeat } from '@/data/createOnce';
import { useAction } from '@/data/useAction';
import { writeInTurn } from '@/data/writes';
import { notifyError, notifySuccess } from '@/toast';
import { useAskOnBack } from '@/uiVisibility';
import { refusalOr } from '../apiErrMsg';
import { balanceQtyByProductId } from '../inventoryReceiptOptions';
import { parseInventoryQty, readTypedNumber, toDecimalText } from '../quantities';
import { refetchChoices } from './refetchChoices';
import { cacheStock, checkFacts, keepCount, noteStock } from './stockSeen';
import type { Stock } from './useStock';

type CountLine = { productId: string; actualQty: string };

export function useCount(stock: Stock) {
  const { warehouseId, products, balanceRows, balancesQ, countRecord: record, facts } = stock;
  useAskOnBack(facts);
  const accounted = useMemo(() => balanceQtyByProductId(balanceRows), [balanceRows]);

  const { store } = facts;
  const noteShown = (productId: string) =>
    noteStock(warehouseId, productId, parseInventoryQty(accounted.get(productId)));
  const noteTyped = useEffectEvent(noteShown);
  const keep = useEffectEvent(() => keepCount(stock.counter, warehouseId, facts));
  useEffect(() => {
    const stop = store.subscribe(({ edits }, before) => {
      for (const id of Object.keys(edits)) if (edits[id] !== before.edits[id]) noteTyped(id);
    });
    keep();
    return stop;
  }, [store]);

  const countM = useAction(
    async (lines: CountLine[]) => {
      // The form is locked while this waits for a receipt, or what is typed next would be lost.
      await facts.submit(() =>
        writeInTurn(
          ['balance', warehouseId],
          async () => {
            const counted = new Map(lines.map((line) => [line.productId, Number(line.actualQty)]));
            await checkFacts(warehouseId, counted, products);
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
      const isRepeated = facts.isUnanswered();
      if (isRepeated) void balancesQ.refetch();
      askToRepeat(
        facts,
        'Провести сверку',
        'На прошлую сверку сервер не ответил, но мог её провести. Повторная отменит всё, что с тех пор отгрузили или приняли: сначала сравните «Учёт» и «Факт».',
        () => {
          // The question has asked to compare them.
          if (isRepeated && balancesQ.data) for (const { productId } of lines) noteShown(productId);
          countM.mutate(lines);
        },
      );
    }
  };

  return { facts, accounted, countM, submitInventoryCount };
}
