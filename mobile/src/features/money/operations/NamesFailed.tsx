import { FailedState } from '@/components/lists/ListState';
import type { MoneyDirectories } from '../state/useMoneyDirectories';

/** Without it, a "—" in the rows below would read as an operation with no counterparty or article. */
export function NamesFailed({ s }: { s: MoneyDirectories }) {
  const failed = [s.accountsQ, s.counterpartiesQ, s.itemsQOf.income, s.itemsQOf.expense].filter(
    ({ data, isError }) => isError && data === undefined,
  );
  if (failed.length === 0) return null;
  return (
    <FailedState
      text="Не удалось загрузить названия счетов, статей или контрагентов"
      onRetry={() => Promise.all(failed.map(({ refetch }) => refetch()))}
    />
  );
}
