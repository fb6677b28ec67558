import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useMemo, useState } from 'react';
import type { MoneyAccount, MoneyAccountType } from '@/api/money/accounts';
import type { MoneyItem } from '@/api/money/items';
import { listOperations, listOperationsByItem, type OperationType } from '@/api/money/operations';
import { asItems } from '@/lib/asItems';
import { openingQuery, queryClient } from '@/lib/queryClient';
import { type MoneyPeriod, moneyKeys } from '../moneyKeys';
import { itemStatsOf, lastUsedFirst, newestFirst } from '../operations/operationOrder';

/** Rows of the registry before it is unfolded. */
export const REGISTRY_HEAD = 8;

const isOn = (
  type: MoneyAccountType,
  accountId: string,
  accountById: ReadonlyMap<string, MoneyAccount>,
) => accountById.get(accountId)?.type === type;

const asked = ({ legalEntityId, ...days }: MoneyPeriod) => ({
  ...days,
  legalEntityId: legalEntityId || undefined,
});

const operationsQuery = (period: MoneyPeriod, type: OperationType | '') =>
  openingQuery(moneyKeys.operations(period, type), () =>
    listOperations({ ...asked(period), type: type || undefined }),
  );

export const operationsPreviewQuery = (period: MoneyPeriod) => ({
  queryKey: moneyKeys.operationsPreview(period),
  // The same list as the registry's without a type: a year of operations is not fetched twice.
  queryFn: () => queryClient.fetchQuery({ ...operationsQuery(period, ''), staleTime: 1000 }),
});

type OperationsFilter = {
  from: string;
  to: string;
  opTypeFilter: OperationType | '';
  legalEntityId: string;
  accountById: ReadonlyMap<string, MoneyAccount>;
  itemsOf: Record<OperationType, MoneyItem[]>;
};

/** The operations of the period, and what the screen makes of them. */
export function useMoneyOperations({
  from,
  to,
  opTypeFilter,
  legalEntityId,
  accountById,
  itemsOf,
}: OperationsFilter) {
  const period = { from, to, legalEntityId };
  const operationsQ = useQuery({
    ...operationsQuery(period, opTypeFilter),
    placeholderData: keepPreviousData,
  });
  const operationsPreviewQ = useQuery({
    ...operationsPreviewQuery(period),
    placeholderData: keepPreviousData,
  });
  const [drilldownItemId, setDrilldownItemId] = useState('');
  const drilldownItemOperationsQ = useQuery({
    queryKey: moneyKeys.itemDrilldown(drilldownItemId, period),
    queryFn: () => listOperationsByItem(drilldownItemId, asked(period)),
    enabled: drilldownItemId !== '',
    placeholderData: keepPreviousData,
  });

  const [operationsAccountScope, setOperationsAccountScope] = useState<'all' | MoneyAccountType>(
    'all',
  );
  // Kept by hand: a year has thousands of operations, and the compiler would sort them at each
  // keystroke, as the query beside its data is new every time.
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
