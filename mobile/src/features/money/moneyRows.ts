import type { MoneyOperation } from '@/api/money/operations';

/** Rows of the registry before it is expanded. */
export const REGISTRY_HEAD = 8;

/** The list that an operation's row belongs to. */
export type OperationOffset = 'latestOperation' | 'operation' | 'articleOperation';

/** A row of the page's list, below its blocks. */
export type MoneyRow = { isLast: boolean } & (
  | { kind: 'latest' | 'journal' | 'journalEnd' | 'article' }
  | { kind: OperationOffset; operation: MoneyOperation }
  | { kind: 'latestMore'; count: number; isOpen: boolean; onToggle: () => void }
);

const rowsOf = (
  head: 'latest' | 'journal' | 'article',
  kind: OperationOffset,
  operations: readonly MoneyOperation[],
  hasEnd = false,
): MoneyRow[] => [
  { kind: head, isLast: operations.length === 0 },
  ...operations.map((operation, index) => ({
    kind,
    operation,
    isLast: !hasEnd && index === operations.length - 1,
  })),
];

const LATEST_HEAD = 3;

/** The latest operations on bank accounts: three, or all of them when expanded. */
export function latestRows(
  operations: readonly MoneyOperation[],
  isOpen: boolean,
  onToggle: () => void,
) {
  const count = operations.length - LATEST_HEAD;
  if (count <= 0) return rowsOf('latest', 'latestOperation', operations);
  const rows = rowsOf(
    'latest',
    'latestOperation',
    isOpen ? operations : operations.slice(0, LATEST_HEAD),
    !isOpen,
  );
  rows.splice(1 + LATEST_HEAD, 0, { kind: 'latestMore', count, isOpen, onToggle, isLast: !isOpen });
  return rows;
}

/** The registry's journal: its newest operations, or all of them. */
export function journalRows(operations: readonly MoneyOperation[], isExpanded: boolean) {
  if (isExpanded || operations.length <= REGISTRY_HEAD) {
    return rowsOf('journal', 'operation', operations);
  }
  const rows = rowsOf('journal', 'operation', operations.slice(0, REGISTRY_HEAD), true);
  rows.push({ kind: 'journalEnd', isLast: true });
  return rows;
}

/** The rows of an article's drill-down. */
export const articleRows = (operations: readonly MoneyOperation[]) =>
  rowsOf('article', 'articleOperation', operations);

/** Where the edit form shows: where it was opened, or else in another list with that operation. */
export function formPlaceOf(
  rows: readonly MoneyRow[],
  id: string | undefined,
  opened: OperationOffset,
) {
  if (!id) return null;
  const places = rows.flatMap((row) =>
    'operation' in row && row.operation.id === id ? [row.kind] : [],
  );
  return places.includes(opened) ? opened : (places[0] ?? null);
}

export const moneyRowKey = (row: MoneyRow) =>
  'operation' in row ? `${row.kind}:${row.operation.id}` : row.kind;
