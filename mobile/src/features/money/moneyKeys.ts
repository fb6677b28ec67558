import type { QueryKey } from '@tanstack/react-query';
import type { OperationType } from '@/api/money/operations';
import { queryClient } from '@/lib/queryClient';

export type MoneyPeriod = { from: string; to: string; legalEntityId: string };

/** The cache of the money screens. An empty legal entity stands for all of them. */
export const moneyKeys = {
  legalEntities: ['legalEntitiesForMoney'],
  accounts: (legalEntityId: string) => ['moneyAccounts', legalEntityId],
  accountsForEdit: ['moneyAccounts', 'allForEdit'],
  items: (type: OperationType) => ['moneyItems', type],
  counterparties: (legalEntityId: string) => [
    'moneyCounterparties',
    legalEntityId,
    'includeUnbound',
  ],
  counterpartiesForEdit: (legalEntityId: string) => ['moneyCounterparties', legalEntityId],
  employees: ['employeeProfiles', 'moneyDeals'],
  dealStatuses: ['moneyDealStatuses'],
  projects: ['projects', 'forMoneyPicker'],
  operations: ({ from, to, legalEntityId }: MoneyPeriod, type: OperationType | '') => [
    'moneyOperations',
    from,
    to,
    type,
    legalEntityId,
  ],
  operationsPreview: ({ from, to, legalEntityId }: MoneyPeriod) => [
    'moneyOperationsPreview',
    from,
    to,
    legalEntityId,
  ],
  itemDrilldown: (itemId: string, { from, to, legalEntityId }: MoneyPeriod) => [
    'moneyItemDrilldown',
    itemId,
    from,
    to,
    legalEntityId,
  ],
  balances: (legalEntityId: string) => ['moneyBalances', legalEntityId],
  myCashShift: ['myCashShift'],
  cashLocations: ['cashLocations'],
} as const;

/** What a change of money makes stale. */
const moneyFamilies = {
  accounts: ['moneyAccounts'],
  items: ['moneyItems'],
  incomeItems: moneyKeys.items('income'),
  expenseItems: moneyKeys.items('expense'),
  counterparties: ['moneyCounterparties'],
  operations: ['moneyOperations'],
  operationsPreview: ['moneyOperationsPreview'],
  itemDrilldown: ['moneyItemDrilldown'],
  balances: ['moneyBalances'],
  dashboardBalance: ['dashboardBalance'],
  myCashShift: moneyKeys.myCashShift,
} satisfies Record<string, QueryKey>;

type MoneyFamily = keyof typeof moneyFamilies;

/** Where else the same money shows: articles, projects' sums and cards, the dashboard. */
const shownElsewhere: Partial<Record<MoneyFamily, QueryKey[]>> = {
  operations: [
    moneyFamilies.itemDrilldown,
    ['money'],
    ['projects'],
    ['dashboard'],
    ['moneyPlanFact'],
  ],
};

/** Fetches the families anew in this order, each awaited. Nobody waits for other modules. */
export async function refreshMoney(...families: MoneyFamily[]) {
  for (const family of families) {
    await queryClient.invalidateQueries({ queryKey: moneyFamilies[family] });
  }
  const awaited: readonly QueryKey[] = families.map((family) => moneyFamilies[family]);
  for (const queryKey of families.flatMap((family) => shownElsewhere[family] ?? [])) {
    if (!awaited.includes(queryKey)) void queryClient.invalidateQueries({ queryKey });
  }
}
