import { formatNumberRu } from '@/format/formatMoneyNumber';

type Quantity = string | number | null | undefined;

/** The number that a text begins with; NaN when there is none. */
function leadingNumber(value: Quantity): number {
  const number = Number.parseFloat(String(value).replace(',', '.'));
  return Number.isFinite(number) ? number : Number.NaN;
}

/** A quantity from the server; what can't be read counts as zero. */
export const parseInventoryQty = (value: Quantity) => leadingNumber(value) || 0;

export const isNonZeroInventoryQty = (value: Quantity) => parseInventoryQty(value) !== 0;

export function formatQty(value: Quantity): string {
  const number = leadingNumber(value ?? 0);
  return Number.isNaN(number) ? String(value) : formatNumberRu(number, 4);
}

const GROUP_SEPARATOR = /(\d)\s(?=\d{3}(?!\d))/g;

/**
 * A typed quantity or price, rounded as it is sent: "2,5", "12 шт", and "1 250" as the app prints
 * it. NaN when the text doesn't begin with a number.
 */
export const readTypedNumber = (text: string) =>
  Number(toDecimalText(leadingNumber(text.replace(GROUP_SEPARATOR, '$1'))));

/** The form in which the backend takes quantities and prices. */
export const toDecimalText = (number: number) => number.toFixed(4);
