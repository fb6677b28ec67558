import { parseMoneyInput } from './moneyInput';

/**
 * The number in a typed field: "1,5", "1.5", "1 250". An empty field gives null. Unreadable text
 * throws `refusal`, which the surrounding action reports, so it is never saved as null or 0.
 * To read while rendering, use `parseMoneyInput`, which gives NaN in both cases.
 */
export function readDecimal(text: string, refusal = 'Введите число'): number | null {
  if (!text.trim()) return null;
  const number = parseMoneyInput(text);
  if (Number.isNaN(number)) throw new Error(refusal);
  return number;
}

/** A stored number as the text of a field: 1.5 and "1.500" give "1,5", no number gives "". */
export function decimalToInput(value: string | number | null | undefined): string {
  const number = parseMoneyInput(value);
  return Number.isNaN(number) ? '' : String(number).replace('.', ',');
}
