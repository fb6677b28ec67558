import type { BankStatementImportRow, BankStatementPreviewRow } from '@/api/money/bankStatement';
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
};

export const importRowsOf = (
  lines: readonly BankStatementPreviewRow[],
  type: OperationType,
  usualItemId: string,
): ImportRow[] =>
  lines.map((line) => ({
    line,
    isSelected: null,
    type,
    itemId: String(line.suggestedItemId || usualItemId),
    counterpartyId: '',
  }));

const dayAndSum = (date: string, amount: number | string) =>
  [String(date ?? '').slice(0, 10), Number(amount)].join('|');

const textOf = (text: string | null | undefined) => text?.trim() ?? '';

/**
 * The lines that the account's journal has already, each with its operation. Two equal payments of
 * one day are two payments, which their texts tell apart. What fits by day, sum and type alone was
 * typed by hand or corrected since, or is another payment: the user has to see the operation.
 */
export function bookedLines(rows: readonly ImportRow[], journal: readonly MoneyOperation[]) {
  const operations = new Map<string, MoneyOperation[]>();
  for (const operation of journal) {
    const key = dayAndSum(operation.operationDate, operation.amount);
    operations.set(key, [...(operations.get(key) ?? []), operation]);
  }
  const booked = new Map<BankStatementPreviewRow, MoneyOperation>();
  const match = (fits: (operation: MoneyOperation, row: ImportRow) => boolean) => {
    for (const row of rows) {
      const left = operations.get(dayAndSum(row.line.operationDate, row.line.amount)) ?? [];
      const operation = booked.has(row.line) ? undefined : left.find((one) => fits(one, row));
      if (!operation) continue;
      left.splice(left.indexOf(operation), 1);
      booked.set(row.line, operation);
    }
  };
  // Whatever its type: one that the user has corrected in a row is not in the next preview.
  match(
    ({ comment }, { line }) => textOf(comment) === textOf(importDescriptionToApi(line.description)),
  );
  // A line with an error is never booked, and its type is a guess: it may be money that came in.
  match(({ type }, { type: own, line }) => !line.error && type === own);
  return booked;
}

/** Rows with an error are never imported, whatever their switch says. */
export const isReady = ({ line, isSelected }: ImportRow) => isSelected === true && !line.error;

const hasItem = ({ itemId }: ImportRow) => itemId.trim() !== '' && itemId !== NEW_ITEM;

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
  accountId: string;
  isReviewed: boolean;
};

/** The first reason why the import can't be confirmed, or null. */
export function importBlockedReason({ rows, isRunning, accountId, isReviewed }: ImportState) {
  if (rows.length === 0) return null;
  if (isRunning) return IMPORT_RUNS;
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
