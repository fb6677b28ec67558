import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useMemo, useState } from 'react';
import type { MoneyAccount, MoneyAccountType } from '@/api/money/accounts';
import { asItems } from '@/lib/asItems';
import { moneyQueries } from '../moneyQueries';
import { itemStatsOf, lastUsedFirst, newestFirst } from '../operations/operationOrder';
import type { MoneyDirectories } from './useMoneyDirectories';
import type { MoneyLegalEntity, MoneyPeriod } from './useMoneyFilters';

export type MoneyOperations = ReturnType<typeof useMoneyOperations>;

/** Rows of the registry before it is expanded. */
export const REGISTRY_HEAD = 8;

const isOn = (
  type: MoneyAccountType,
  accountId: string,
  accountById: ReadonlyMap<string, MoneyAccount>,
) => accountById.get(accountId)?.type === type;

/** The operations of the period, and the lists and sums derived from them. */
export function useMoneyOperations({
  from,
  to,
  opTypeFilter,
  legalEntityId,
  accountById,
  itemsOf,
}: MoneyPeriod & MoneyLegalEntity & MoneyDirectories) {
  const period = { from, to, legalEntityId };
  const operationsQ = useQuery({
    ...moneyQueries.operations(period, opTypeFilter),
    placeholderData: keepPreviousData,
  });
  // Without a type filter this is the same query, so a year of operations is fetched once.
  const operationsPreviewQ = useQuery({
    ...moneyQueries.operations(period),
    placeholderData: keepPreviousData,
  });
  const [drilldownItemId, setDrilldownItemId] = useState('');
  const drilldownItemOperationsQ = useQuery({
    ...moneyQueries.itemDrilldown(drilldownItemId, period),
    enabled: drilldownItemId !== '',
    placeholderData: keepPreviousData,
  });

  const [operationsAccountScope, setOperationsAccountScope] = useState<'all' | MoneyAccountType>(
    'all',
  );
  // Memoised by hand: the useQuery result changes identity on every render, so the compiler would
  // sort thousands of operations each time.
  const listed = operationsQ.data;
  const registry = useMemo(() => newestFirst(asItems(listed)), [listed]);
  const operationsListFiltered = useMemo(
    () =>
      operationsAccountScope === 'all'
        ? registry
        : registry.filter(({ accountId }) => isOn(operationsAccountScope, accountId, accountById)),
    [registry, operationsAccountScope, accountById],
  );
  const previewed = operationsPreviewQ.data;
  const preview = useMemo(() => newestFirst(asItems(previewed)), [previewed]);
  const bankOpsSorted = useMemo(
    () => preview.filter(({ accountId }) => isOn('bank', accountId, accountById)),
    [preview, accountById],
  );
  const itemStats = useMemo(() => itemStatsOf(preview), [preview]);
  const incomeItems = useMemo(
    () => lastUsedFirst(itemsOf.income, itemStats),
    [itemsOf.income, itemStats],
  );
  const expenseItems = useMemo(
    () => lastUsedFirst(itemsOf.expense, itemStats),
    [itemsOf.expense, itemStats],
  );

  const [registryExpanded, setRegistryExpanded] = useState(false);
  const [registryShowDateFields, setRegistryShowDateFields] = useState(false);
  const shown = [from, to, opTypeFilter, legalEntityId, operationsAccountScope].join();
  const [lastShown, setLastShown] = useState(shown);
  if (lastShown !== shown) {
    setLastShown(shown);
    setRegistryExpanded(false);
  }

  return {
    operationsQ,
    operationsPreviewQ,
    operationsAccountScope,
    setOperationsAccountScope,
    operationsListFiltered,
    registryHasMore: operationsListFiltered.length > REGISTRY_HEAD,
    registryExpanded,
    setRegistryExpanded,
    registryShowDateFields,
    setRegistryShowDateFields,
    bankOpsSorted,
    itemStats,
    incomeItems,
    expenseItems,
    drilldownItemId,
    setDrilldownItemId,
    drilldownItemOperationsQ,
    drilldownItemOperations: asItems(drilldownItemOperationsQ.data).filter(Boolean),
  };
}
