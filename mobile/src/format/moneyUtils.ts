/*
 * Shows amounts in roubles, names type codes and turns imported descriptions into text; two date
 * helpers are passed on under other names.
 */
import { formatMoneyNumber, type MoneyValue } from './formatMoneyNumber';
import { labelOf } from './labelOf';

export { formatDateRuShort as formatDateRu } from './formatDateRuShort';
export { formatLocalYmd as toIsoLocal } from './localDate';

/** 1 234,5 ₽ */
export function formatMoneyRuRub(value: MoneyValue): string {
  // The dash marks an unreadable amount and gets no currency sign.
  const text = formatMoneyNumber(value);
  return text === '—' ? text : `${text} ₽`;
}

const TYPE_LABELS = {
  income: 'Приход',
  expense: 'Расход',
  cash: 'Касса',
  bank: 'Банк',
  client: 'Клиент',
  supplier: 'Поставщик',
  partner: 'Партнёр',
};

export const prettyType = (code: string | null | undefined) =>
  code ? labelOf(TYPE_LABELS, code) : '—';

/** The description of a bank statement's row, whatever the file held there, as text to send. */
export function importDescriptionToApi(value: unknown): string | null {
  if (value === null || value === undefined) return null;
  // Only the empty string becomes null; ' a ' keeps its spaces.
  if (typeof value === 'string') return value || null;
  try {
    // JSON.stringify gives undefined for a function and throws for a circular object; both end as
    // null.
    return JSON.stringify(value) ?? null;
  } catch {
    return null;
  }
}
