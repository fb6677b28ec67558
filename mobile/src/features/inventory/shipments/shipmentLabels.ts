import type { ShipmentLine } from '@/api/inventory/shipments';
import type { PillTone } from '@/components/display/Pill';
import { labelOf } from '@/format/labelOf';

export const SHIPMENT_STATUS_LABELS = {
  draft: 'Черновик',
  posted: 'Проведена',
  cancelled: 'Отменена',
};
export const SHIPMENT_TYPE_LABELS = { internal: 'Внутренняя', external: 'Внешняя' };

export const shipmentStatusRu = (status: string) => labelOf(SHIPMENT_STATUS_LABELS, status);

export function statusTone(status: string): PillTone {
  if (status === 'posted') return 'good';
  return status === 'draft' ? 'warning' : 'neutral';
}

export const SHIPMENT_VAT_RATES = [0, 5, 7, 10, 20, 22];
export const DEFAULT_VAT_RATE = 20;
export const VAT_OPTIONS = SHIPMENT_VAT_RATES.map((rate) => ({
  id: String(rate),
  label: `${rate}%`,
}));

let moneyFormat: Intl.NumberFormat | undefined;

/** Always with kopecks, as on the printed documents. */
export function formatMoney(value: string | number | null | undefined): string {
  const number = Number(String(value ?? '0').replace(',', '.'));
  if (!Number.isFinite(number)) return '—';
  moneyFormat ??= new Intl.NumberFormat('ru-RU', {
    minimumFractionDigits: 2,
    maximumFractionDigits: 2,
  });
  return moneyFormat.format(number);
}

export const lineTitle = (line: ShipmentLine) =>
  `${line.productSku ?? line.externalSku ?? ''} ${line.productName ?? line.nameSnapshot ?? ''}`.trim();
