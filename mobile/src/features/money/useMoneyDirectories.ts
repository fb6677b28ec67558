import { useQuery } from '@tanstack/react-query';
import { accountBalances } from '../../api/dashboardMoneyApi';
import { listEmployeeProfiles } from '../../api/employeeProfilesApi';
import { listAccounts } from '../../api/money/accounts';
import { listCounterparties } from '../../api/money/counterparties';
import { listDealStatuses } from '../../api/money/deals';
import { listItems } from '../../api/money/items';
import { listProjects } from '../../api/projectsApi';
import { asItems } from '../../lib/asItems';
import { moneyKeys } from './moneyKeys';
import { nameById } from './nameById';

const COUNTERPARTY_TYPES = ['client', 'supplier', 'partner'];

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
  const balancesQ = useQuery({
    queryKey: moneyKeys.balances(legalEntityId),
    queryFn: () => accountBalances(legalEntityId || undefined),
  });
  const { data: accounts } = useQuery({
    queryKey: moneyKeys.accounts(legalEntityId),
    queryFn: () => listAccounts(legalEntityId || undefined),
  });
  const { data: income } = useQuery({
    queryKey: moneyKeys.items('income'),
    queryFn: () => listItems('income'),
  });
  const { data: expense } = useQuery({
    queryKey: moneyKeys.items('expense'),
    queryFn: () => listItems('expense'),
  });
  const { data: counterparties } = useQuery({
    queryKey: moneyKeys.counterparties(legalEntityId),
    queryFn: () => listCounterparties(legalEntityId || undefined, true),
  });
  const { data: employees } = useQuery({
    queryKey: moneyKeys.employees,
    queryFn: listEmployeeProfiles,
    enabled: isManagerOrAbove,
  });
  const { data: dealStatuses } = useQuery({
    queryKey: moneyKeys.dealStatuses,
    queryFn: listDealStatuses,
    enabled: isManagerOrAbove,
  });
  const projectsForMoneyQ = useQuery({
    queryKey: moneyKeys.projects,
    queryFn: () => listProjects({ includeArchived: false, limit: 200, offset: 0 }),
    enabled: canReadProjects && canWriteFinance,
  });

  const accountsList = asItems(accounts);
  const incomeItemsRaw = asItems(income).filter(Boolean);
  const expenseItemsRaw = asItems(expense).filter(Boolean);
  const counterpartiesList = asItems(counterparties).filter(({ type }) =>
    COUNTERPARTY_TYPES.includes(type),
  );
  return {
    balancesQ,
    balancesList: asItems(balancesQ.data),
    accountsList,
    accountById: new Map(accountsList.map((account) => [account.id, account])),
    accountNameById: nameById(accountsList),
    incomeItemsRaw,
    expenseItemsRaw,
    itemNameById: nameById([...incomeItemsRaw, ...expenseItemsRaw]),
    counterpartiesList,
    counterpartyNameById: nameById(counterpartiesList),
    projectsForMoneyQ,
    projectsForMoneyList: asItems(projectsForMoneyQ.data),
    dealStatusesList: asItems(dealStatuses),
    dealEmployeesList: asItems(employees),
  };
}
