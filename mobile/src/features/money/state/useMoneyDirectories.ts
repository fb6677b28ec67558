import { useMemo } from 'react';
import { useAccounts, useArticles, useCounterparties, useProjects } from '@/data/directories';
import { useList } from '@/data/useList';
import { moneyQueries } from '../moneyQueries';
import type { MoneyLegalEntity } from './useMoneyFilters';
import type { MoneyRights } from './useMoneyRights';
import { useNames } from './useNames';

const COUNTERPARTY_TYPES = ['client', 'supplier', 'partner'];

export type MoneyDirectories = ReturnType<typeof useMoneyDirectories>;

/** The balances and the lists that operations refer to, for the chosen legal entity. */
export function useMoneyDirectories({
  legalEntityId,
  canReadProjects,
  canWriteFinance,
}: MoneyRights & MoneyLegalEntity) {
  const { items: balancesList, query: balancesQ } = useList(moneyQueries.balances(legalEntityId));
  const { items: accountsList, query: accountsQ } = useAccounts(true, legalEntityId);
  const { items: income, query: incomeQ } = useArticles('income');
  const { items: expense, query: expenseQ } = useArticles('expense');
  const { items: parties, query: counterpartiesQ } = useCounterparties(true, { legalEntityId });
  const { items: projectsForMoneyList, query: projectsForMoneyQ } = useProjects(
    canReadProjects && canWriteFinance,
  );
  // Memoised by hand because thousands of rows depend on the identity of these two.
  const counterpartiesList = useMemo(
    () => parties.filter(({ type }) => COUNTERPARTY_TYPES.includes(type)),
    [parties],
  );
  const accountById = useMemo(
    () => new Map(accountsList.map((account) => [account.id, account])),
    [accountsList],
  );
  return {
    balancesQ,
    balancesList,
    accountsQ,
    accountsList,
    accountById,
    itemsQOf: { income: incomeQ, expense: expenseQ },
    itemsOf: { income, expense },
    itemNameById: useNames(income, expense),
    counterpartiesQ,
    counterpartiesList,
    counterpartyNameById: useNames(counterpartiesList),
    projectsForMoneyQ,
    projectsForMoneyList,
  };
}
