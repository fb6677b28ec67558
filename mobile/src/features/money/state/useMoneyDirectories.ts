import { type QueryKey, useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { accountBalances } from '@/api/dashboardMoneyApi';
import { listEmployeeProfiles } from '@/api/employeeProfilesApi';
import { listAccounts, type MoneyAccount } from '@/api/money/accounts';
import { type Counterparty, listCounterparties } from '@/api/money/counterparties';
import { listDealStatuses } from '@/api/money/deals';
import { listItems, type MoneyItem } from '@/api/money/items';
import { listProjects } from '@/api/projectsApi';
import { askWhenPainted } from '@/lib/afterPaint';
import { asItems } from '@/lib/asItems';
import { openingQuery } from '@/lib/queryClient';
import { moneyKeys } from '../moneyKeys';
import { useNames } from './useNames';

const NONE: never[] = [];

export const balancesQuery = (legalEntityId: string) =>
  openingQuery(moneyKeys.balances(legalEntityId), () =>
    accountBalances(legalEntityId || undefined),
  );

export const accountsQuery = (legalEntityId: string) =>
  openingQuery(moneyKeys.accounts(legalEntityId), () => listAccounts(legalEntityId || undefined));

/** The list behind a key. It keeps its identity until the answer changes: long lists rest on it. */
function useItems<T>(
  queryKey: QueryKey,
  queryFn: () => Promise<T[] | { items: T[] }>,
  { enabled = true, select = asItems<T> }: { enabled?: boolean; select?: typeof asItems<T> } = {},
): T[] {
  return useQuery({ queryKey, queryFn: askWhenPainted(queryFn), enabled, select }).data ?? NONE;
}

const partiesOf: typeof asItems<Counterparty> = (answer) =>
  asItems(answer).filter(({ type }) => ['client', 'supplier', 'partner'].includes(type));

const existing: typeof asItems<MoneyItem> = (answer) => asItems(answer).filter(Boolean);

type DirectoryFilter = {
  legalEntityId: string;
  isManagerOrAbove: boolean;
  canReadProjects: boolean;
  canWriteFinance: boolean;
};

/** What operations refer to, as far as the chosen legal entity has it. */
export function useMoneyDirectories({
  legalEntityId,
  isManagerOrAbove,
  canReadProjects,
  canWriteFinance,
}: DirectoryFilter) {
  const balancesQ = useQuery(balancesQuery(legalEntityId));
  // What the first card can do without is asked for after it: each answer costs it time.
  const enabled = balancesQ.isFetched;
  const accountsQ = useQuery({ ...accountsQuery(legalEntityId), select: asItems<MoneyAccount> });
  const accountsList = accountsQ.data ?? NONE;
  const incomeItems = useItems(moneyKeys.items('income'), () => listItems('income'), {
    select: existing,
    enabled,
  });
  const expenseItems = useItems(moneyKeys.items('expense'), () => listItems('expense'), {
    select: existing,
    enabled,
  });
  const counterpartiesList = useItems(
    moneyKeys.counterparties(legalEntityId),
    () => listCounterparties(legalEntityId || undefined, true),
    { select: partiesOf, enabled },
  );
  const dealEmployeesList = useItems(moneyKeys.employees, listEmployeeProfiles, {
    enabled: enabled && isManagerOrAbove,
  });
  const dealStatusesList = useItems(moneyKeys.dealStatuses, listDealStatuses, {
    enabled: enabled && isManagerOrAbove,
  });
  const projectsForMoneyList = useItems(
    moneyKeys.projects,
    () => listProjects({ includeArchived: false, limit: 200, offset: 0 }),
    { enabled: enabled && canReadProjects && canWriteFinance },
  );
  return {
    balancesQ,
    balancesList: asItems(balancesQ.data),
    accountsQ,
    accountsList,
    accountById: useMemo(
      () => new Map(accountsList.map((account) => [account.id, account])),
      [accountsList],
    ),
    accountNameById: useNames(accountsList),
    itemsOf: { income: incomeItems, expense: expenseItems },
    itemNameById: useNames(incomeItems, expenseItems),
    counterpartiesList,
    counterpartyNameById: useNames(counterpartiesList),
    projectsForMoneyList,
    dealStatusesList,
    dealEmployeesList,
  };
}
