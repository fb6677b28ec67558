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

const likeness = (date: string, amount: number | string, text: string | null | undefined) =>
  [String(date ?? '').slice(0, 10), Number(amount), text?.trim() ?? ''].join('|');

/** The lines that the account's journal has already. Two equal payments of one day are two payments. */
export function bookedLines(
  lines: readonly BankStatementPreviewRow[],
  journal: readonly MoneyOperation[],
) {
  const left = new Map<string, number>();
  for (const { operationDate, amount, comment } of journal) {
    const key = likeness(operationDate, amount, comment);
    left.set(key, (left.get(key) ?? 0) + 1);
  }
  return new Set(
    lines.filter(({ operationDate, amount, description }) => {
      const key = likeness(operationDate, amount, importDescriptionToApi(description));
      const count = left.get(key) ?? 0;
      left.set(key, count - 1);
      return count > 0;
    }),
  );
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
