import type { MoneyItem } from '@/api/money/items';
import type { MoneyOperation } from '@/api/money/operations';
import { epochMs } from '@/format/epochMs';

/** By day, operations of one day by the time when they were recorded; those without a date last. */
export function newestFirst(operations: readonly MoneyOperation[]): MoneyOperation[] {
  // Thousands of operations: each date is read once, not at each comparison.
  return operations
    .map((operation) => ({
      operation,
      day: epochMs(operation.operationDate),
      created: epochMs(operation.createdAt),
    }))
    .sort((a, b) => b.day - a.day || b.created - a.created)
    .map(({ operation }) => operation);
}

type ItemStats = Map<string, { amount: number; count: number; latest: number }>;

/** Each article's sum, count and latest use in the period. */
export function itemStatsOf(operations: readonly MoneyOperation[]): ItemStats {
  const stats: ItemStats = new Map();
  for (const { itemId, amount, operationDate, createdAt } of operations) {
    if (!itemId) continue;
    const item = stats.get(itemId) ?? { amount: 0, count: 0, latest: 0 };
    item.amount += Number(amount ?? 0);
    item.count += 1;
    item.latest = Math.max(item.latest, epochMs(operationDate || createdAt));
    stats.set(itemId, item);
  }
  return stats;
}

const { compare } = new Intl.Collator('ru');

/** Articles that were used last come first. */
export function lastUsedFirst(items: readonly MoneyItem[], stats: ItemStats): MoneyItem[] {
  const changedAt = ({ updatedAt, createdAt }: MoneyItem) => epochMs(updatedAt || createdAt);
  return [...items].sort((a, b) => {
    const used = (stats.get(b.id)?.latest ?? 0) - (stats.get(a.id)?.latest ?? 0);
    if (used !== 0) return used;
    const [changedA, changedB] = [changedAt(a), changedAt(b)];
    if (changedA && changedB && changedA !== changedB) return changedB - changedA;
    return compare(a.name ?? '', b.name ?? '');
  });
}
