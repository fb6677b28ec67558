import type { BankStatementImportRow, BankStatementPreviewRow } from '@/api/money/bankStatement';
import type { MoneyItem } from '@/api/money/items';
import type { MoneyOperation, OperationType } from '@/api/money/operations';
import { importDescriptionToApi } from '@/format/moneyUtils';

/** The article id of a row whose article is still to be created. */
export const NEW_ITEM = '__new__';

/** A statement line with the user's choices for it. */
export type ImportRow = {
  line: BankStatementPreviewRow;
  /** Null until the user decides: then the row is included unless the journal has it already. */
  isSelected: boolean | null;
  type: OperationType;
  /** Empty for none. */
  itemId: string;
  counterpartyId: string;
  /** By the user, who would have to do it again. */
  isChanged?: boolean;
};

export const firstItemId = (items: readonly MoneyItem[], type: OperationType) =>
  items.find((item) => item.type === type)?.id ?? '';

export const importRowsOf = (
  lines: readonly BankStatementPreviewRow[],
  type: OperationType,
  items: readonly MoneyItem[],
): ImportRow[] =>
  lines.map((line) => ({
    line,
    isSelected: null,
    type,
    itemId: String(line.suggestedItemId || firstItemId(items, type)),
    counterpartyId: '',
  }));

const dayAndSum = (type: OperationType, date: string, amount: number | string) =>
  [type, String(date ?? '').slice(0, 10), Number(amount)].join('|');

const textOf = (text: string | null | undefined) => text?.trim() ?? '';

/**
 * The lines that the account's journal has already. Two equal payments of one day are two payments,
 * which their texts tell apart. What fits by day and sum alone was typed by hand or corrected since.
 */
export function bookedLines(rows: readonly ImportRow[], journal: readonly MoneyOperation[]) {
  const texts = new Map<string, string[]>();
  for (const { type, operationDate, amount, comment } of journal) {
    const key = dayAndSum(type, operationDate, amount);
    texts.set(key, [...(texts.get(key) ?? []), textOf(comment)]);
  }
  const booked = new Set<BankStatementPreviewRow>();
  const match = (fits: (text: string, own: string) => boolean) => {
    for (const { line, type } of rows) {
      const left = texts.get(dayAndSum(type, line.operationDate, line.amount)) ?? [];
      const own = textOf(importDescriptionToApi(line.description));
      const at = booked.has(line) ? -1 : left.findIndex((text) => fits(text, own));
      if (at < 0) continue;
      left.splice(at, 1);
      booked.add(line);
    }
  };
  match((text, own) => text === own);
  match(() => true);
  return booked;
}

/** Rows with an error are never imported, whatever their switch says. */
export const isReady = ({ line, isSelected }: ImportRow) => isSelected === true && !line.error;

export const hasItem = ({ itemId }: ImportRow) => itemId.trim() !== '' && itemId !== NEW_ITEM;

export const toImportRow = (row: ImportRow, accountId: string): BankStatementImportRow => ({
  operationDate: row.line.operationDate,
  amount: row.line.amount,
  description: importDescriptionToApi(row.line.description),
  accountId,
  operationType: row.type,
  itemId: row.itemId.trim(),
  ...(row.counterpartyId.trim() && { counterpartyId: row.counterpartyId.trim() }),
});

export const IMPORT_RUNS = 'Идёт импорт…';

export type ImportState = {
  rows: readonly ImportRow[];
  isRunning: boolean;
  isPreviewing?: boolean;
  /** The journal has been searched for these rows. */
  isCompared: boolean;
  accountId: string;
  isReviewed: boolean;
};

/** The first reason why the import can't be confirmed, or null. */
export function importBlockedReason(state: ImportState) {
  const { rows, isRunning, isPreviewing, isCompared, accountId, isReviewed } = state;
  if (rows.length === 0) return null;
  if (isRunning) return IMPORT_RUNS;
  // The preview would bring the booked rows back, ready to be imported a second time.
  if (isPreviewing) return 'Дождитесь нового превью.';
  if (!isCompared) return 'Проверяем, каких строк ещё нет в журнале.';
  if (!accountId) return 'Выберите счёт/кассу для всех строк.';
  if (!isReviewed) return 'Отметьте галочку «Подтверждаю: проверил(а) превью…» ниже.';
  const ready = rows.filter(isReady);
  if (ready.length === 0) return 'Нет строк для импорта: нужны отмеченные строки без ошибок.';
  if (ready.some(({ itemId }) => itemId === NEW_ITEM)) {
    return 'Создайте статью в строке («+ Новая статья…») или выберите другую статью.';
  }
  if (!ready.every(hasItem)) return 'Для каждой отмеченной строки выберите статью в таблице.';
  return null;
}

const SHOWN_CHARACTERS = 60;

/** The description of a line, short enough for a card. */
export function formatImportPreviewDescription(value: unknown): string {
  const text = importDescriptionToApi(value)?.trim();
  if (!text) return '—';
  return text.length > SHOWN_CHARACTERS ? `${text.slice(0, SHOWN_CHARACTERS)}…` : text;
}
