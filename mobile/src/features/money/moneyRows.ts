import type { MoneyOperation } from '../../api/money/operations';
import { REGISTRY_HEAD } from './useMoneyOperations';

/** What stands in the page's list below its blocks. */
export type MoneyRow = { isLast: boolean } & (
  | { kind: 'journal' | 'journalEnd' | 'article' }
  | { kind: 'operation' | 'articleOperation'; operation: MoneyOperation }
);

const rowsOf = (
  head: 'journal' | 'article',
  kind: 'operation' | 'articleOperation',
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

/** The registry's journal: its newest operations, or all of them. */
export function journalRows(operations: readonly MoneyOperation[], isExpanded: boolean) {
  if (isExpanded || operations.length <= REGISTRY_HEAD) {
    return rowsOf('journal', 'operation', operations);
  }
  const rows = rowsOf('journal', 'operation', operations.slice(0, REGISTRY_HEAD), true);
  rows.push({ kind: 'journalEnd', isLast: true });
  return rows;
}

/** The operations of the article that the user looks into. */
export const articleRows = (operations: readonly MoneyOperation[]) =>
  rowsOf('article', 'articleOperation', operations);

export const moneyRowKey = (row: MoneyRow) =>
  'operation' in row ? `${row.kind}:${row.operation.id}` : row.kind;
