import { useEffect } from 'react';
import { createShipment, listShipmentsByDeal, type Shipment } from '@/api/inventory/shipments';
import type { Warehouse } from '@/api/inventory/stock';
import { cacheNew } from '@/data/cacheRecord';
import { askToRepeat } from '@/data/createOnce';
import { existingLegalEntityId, useLegalEntities } from '@/data/directories';
import { checkChoices } from '@/data/goneRecords';
import { leaveForm } from '@/data/leaveForm';
import { useAction } from '@/data/useAction';
import {
  useFormLocked,
  useFormReady,
  useFormSelector,
  useFormValue,
  useRecordForm,
} from '@/data/useRecordForm';
import { formatLocalYmd } from '@/format/localDate';
import { asItems } from '@/lib/asItems';
import { ownMessage } from '@/lib/errorTexts';
import { notifyError } from '@/toast';
import { dealShipmentsQuery, useProducts } from '../inventoryQueries';
import { parseInventoryQty } from '../quantities';
import type { RowTexts } from '../RowTextField';
import { refetchChoices } from '../state/refetchChoices';
import { activeOnly, pickDefaultWarehouseId } from '../warehouseChoices';
import {
  confirmedPicks,
  createLineOf,
  hasBadPrice,
  pickedIds,
  priceName,
  quantityName,
  type ShipmentCreateLine,
} from './shipmentPicks';

export type ShipmentCreationProps = {
  dealId: string;
  counterpartyId: string;
  /** Empty for none. */
  legalEntityId: string;
  /** Archived ones are never offered. */
  warehouses: readonly Warehouse[];
  vatRate: number;
  onVatRateChange: (rate: number) => void;
  onClose: () => void;
};

const hasLines = ({ lines }: Shipment, sent: readonly ShipmentCreateLine[]) =>
  lines?.length === sent.length &&
  sent.every(
    ({ productId, quantity, unitPrice }, at) =>
      lines[at]?.productId === productId &&
      parseInventoryQty(lines[at]?.quantity) === Number(quantity) &&
      parseInventoryQty(lines[at]?.unitPrice) === parseInventoryQty(unitPrice),
  );

export type ShipmentCreation = ReturnType<typeof useShipmentCreation>;

/** The goods of a new shipment. One that fails after its modal was closed is back in the next. */
export function useShipmentCreation(props: ShipmentCreationProps) {
  const { dealId, counterpartyId, legalEntityId, warehouses, onClose } = props;
  const record = ['deal', dealId, 'shipment'] as const;
  const empty: RowTexts = {
    warehouseId: pickDefaultWarehouseId(warehouses),
    vatRate: String(props.vatRate),
  };
  const form = useRecordForm({ record, empty, keptAs: `deal-${dealId}/new-shipment` });
  const products = useProducts();
  // The deal's own may have been deleted long ago, and its field is empty then.
  const shownEntityId = existingLegalEntityId(legalEntityId, useLegalEntities());
  const warehouseId = useFormValue(form, 'warehouseId');
  const warehouse = activeOnly(warehouses).find(({ id }) => id === warehouseId);
  const vatRate = useFormValue(form, 'vatRate') ?? '';
  const picked = useFormSelector(form, (texts) => pickedIds(texts).join()).split(',');
  const picks = picked.flatMap((id) => products.items.find((one) => one.id === id) ?? []);
  const count = useFormSelector(form, (texts) => confirmedPicks(picks, texts).length);

  const toggle = (productId: string) => {
    const [quantity, price] = [quantityName(productId), priceName(productId)];
    const product = products.items.find(({ id }) => id === productId);
    if (picks.some(({ id }) => id === productId)) form.reset([quantity, price]);
    // The goods stay in their warehouse when another one becomes the default.
    else form.set({ warehouseId, [quantity]: '1', [price]: String(product?.retailPrice ?? '') });
  };
  const chooseWarehouse = (id: string) => {
    if (id === warehouseId) return;
    const dropPicks = () =>
      form.reset(picks.flatMap((one) => [quantityName(one.id), priceName(one.id)]));
    leaveForm({ hasUnsent: () => picks.length > 0, reset: dropPicks }, () =>
      form.set({ warehouseId: id }),
    );
  };
  const chooseVatRate = (rate: string) => {
    form.set({ vatRate: rate });
    props.onVatRateChange(Number(rate));
  };

  const attemptOf = (lines: ShipmentCreateLine[]) => JSON.stringify([vatRate, lines]);
  const createM = useAction(
    async (lines: ShipmentCreateLine[]) => {
      // Chosen in the deal, whose field this modal covers. A shipment can't change it later.
      checkChoices({ legalEntityId }, { legalEntityId: '' });
      const texts = form.getValues();
      const listed = asItems(await listShipmentsByDeal(dealId));
      // The shipments that were there before an attempt whose response may have been lost.
      const listedBefore = texts.listedBefore ?? listed.map(({ id }) => id).join();
      const isCreated = listed.some(
        (one) =>
          !listedBefore.includes(one.id) &&
          Number(one.vatRate) === Number(vatRate) &&
          hasLines(one, lines),
      );
      // With the defaults, which may be others by the next attempt.
      form.set({ ...texts, listedBefore, attempts: `${texts.attempts ?? ''}${attemptOf(lines)}` });
      await form.submit(async () => {
        if (isCreated) return;
        const created = await createShipment({
          counterpartyId,
          dealId,
          warehouseId: lines[0]?.warehouseId ?? '',
          legalEntityId: shownEntityId || null,
          vatRate: Number(vatRate),
          documentDate: formatLocalYmd(new Date()),
          lines: lines.map(({ productId, warehouseId, quantity, unitPrice }) => ({
            productId,
            warehouseId,
            quantity,
            unitPrice,
          })),
        }).catch(refetchChoices);
        if (created?.id) cacheNew(dealShipmentsQuery(dealId).queryKey, created);
      });
    },
    { record, changes: ['shipment'], errorText: ownMessage },
  );
  const create = () => {
    if (!warehouse) return;
    const texts = form.getValues();
    const confirmed = confirmedPicks(picks, texts);
    const unpriced = confirmed.find((product) => hasBadPrice(product, texts));
    if (unpriced) return notifyError(`Некорректная цена для ${unpriced.sku}`);
    const lines = confirmed.map((product) => createLineOf(product, texts, warehouse.id));
    // The same goods would be found among the deal's shipments.
    if (texts.attempts?.includes(attemptOf(lines))) return createM.mutate(lines);
    askToRepeat(
      form,
      'Создать отгрузку',
      'На прошлую попытку сервер не ответил, но отгрузка могла появиться. Проверьте отгрузки сделки, чтобы не создать лишнюю.',
      () => createM.mutate(lines),
    );
  };

  // The creation may have been started by an earlier opening, or end while another screen covers this.
  const isReady = useFormReady(form);
  const isCreated = !useFormLocked(form) && !isReady;
  useEffect(() => {
    if (isCreated) onClose();
  }, [isCreated, onClose]);

  return {
    form,
    products,
    warehouse,
    chooseWarehouse,
    vatRate,
    chooseVatRate,
    picks,
    toggle,
    count,
    createM,
    create,
  };
}
