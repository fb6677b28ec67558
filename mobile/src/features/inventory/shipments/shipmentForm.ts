import type { Shipment, ShipmentLine, ShipmentUpdateBody } from '@/api/inventory/shipments';
import { formatDateRuShort } from '@/format/formatDateRuShort';
import { DEFAULT_VAT_RATE, formatMoney, shipmentStatusRu } from './shipmentLabels';

export type ShipmentFields = { documentDate: string; vatRate: string; note: string } & Record<
  `${'quantity' | 'price' | 'name'}:${string}`,
  string
>;

export const EMPTY_SHIPMENT_FIELDS: ShipmentFields = {
  documentDate: '',
  vatRate: String(DEFAULT_VAT_RATE),
  note: '',
};

/**
 * Names what is typed into a line. A save sends the lines without their ids, so they come back under
 * new ones; and at the same position there may be other goods once lines have come or gone.
 */
export function lineKeyOf(shipment: Shipment, line: ShipmentLine, index: number) {
  const place = `${index}/${shipment.lines?.length}`;
  // An outside line gets a product later, and the next save leaves out its own SKU.
  if (shipment.shipmentType === 'external') return place;
  return `${place}:${line.productId}:${line.warehouseId ?? shipment.warehouseId}`;
}

export function fieldsOfShipment(shipment: Shipment): ShipmentFields {
  const fields: ShipmentFields = {
    documentDate: (shipment.documentDate ?? '').slice(0, 10),
    vatRate: String(Number(shipment.vatRate ?? DEFAULT_VAT_RATE)),
    note: shipment.note ?? '',
  };
  (shipment.lines ?? []).forEach((line, index) => {
    const key = lineKeyOf(shipment, line, index);
    fields[`quantity:${key}`] = String(line.quantity ?? '');
    fields[`price:${key}`] = String(line.unitPrice ?? '');
    fields[`name:${key}`] = line.nameSnapshot ?? line.productName ?? '';
  });
  return fields;
}

/** What no save replaces unseen. */
export function refusalsOf(shipment: Shipment | undefined) {
  const lines = (shipment?.lines ?? []).flatMap((line, index) => {
    const key = lineKeyOf(shipment as Shipment, line, index);
    const name = line.productName ?? line.nameSnapshot ?? '';
    return [
      [`quantity:${key}`, `количество товара «${name}»`],
      [`price:${key}`, `цену товара «${name}»`],
    ];
  });
  const ofAll = { documentDate: 'дату документа', note: 'примечание' };
  return { ...Object.fromEntries(lines), ...ofAll } as Partial<ShipmentFields>;
}

export const isUnmapped = ({ shipmentType }: Shipment, line: ShipmentLine) =>
  shipmentType === 'external' && !line.productId;

/** Quantities and prices go as typed; the server reads a comma too. */
export const saveBodyOf = (fields: ShipmentFields, shipment: Shipment): ShipmentUpdateBody => ({
  documentDate: fields.documentDate,
  note: fields.note || null,
  vatRate: Number(fields.vatRate),
  lines: (shipment.lines ?? []).map((line, index) => {
    const key = lineKeyOf(shipment, line, index);
    return {
      productId: line.productId ?? null,
      warehouseId: line.warehouseId ?? shipment.warehouseId,
      quantity: fields[`quantity:${key}`] ?? line.quantity,
      unitPrice: fields[`price:${key}`] ?? line.unitPrice ?? null,
      ...(isUnmapped(shipment, line) && {
        nameSnapshot: fields[`name:${key}`] ?? line.nameSnapshot ?? '',
        externalSku: line.externalSku,
        unitSnapshot: line.unitSnapshot ?? 'шт',
      }),
    };
  }),
});

const joined = (...parts: (string | false | null | undefined)[]) =>
  parts.filter(Boolean).join(' • ');

export function summaryLine({
  documentDate,
  status,
  shipmentType,
  mappingStatus,
  importPayload,
}: Shipment) {
  const confidence = Number(importPayload?.ocrConfidence);
  return joined(
    formatDateRuShort(documentDate),
    shipmentStatusRu(status),
    shipmentType,
    mappingStatus && `сопоставление: ${mappingStatus}`,
    Number.isFinite(confidence) && `OCR: ${Math.round(confidence * 100)}%`,
  );
}

export const partyLine = ({ counterpartyName, dealName, externalDocNumber }: Shipment) =>
  joined(
    `Контрагент: ${counterpartyName || '—'}`,
    dealName && `Сделка: ${dealName}`,
    externalDocNumber && `внеш. № ${externalDocNumber}`,
  );

export function totalsLine({ vatRate, totalAmount, totalVatAmount, totalNetAmount }: Shipment) {
  const net =
    totalNetAmount === null || totalNetAmount === undefined
      ? ''
      : `, без НДС ${formatMoney(totalNetAmount)}`;
  return `НДС ${vatRate}% • Итого ${formatMoney(totalAmount)} (НДС ${formatMoney(totalVatAmount)}${net})`;
}
