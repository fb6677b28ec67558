import { queryOptions } from '@tanstack/react-query';
import { accountBalances } from '@/api/dashboardMoneyApi';
import { getMyOpenShift, listCashLocations } from '@/api/money/cashShifts';
import { listOperations, listOperationsByItem, type OperationType } from '@/api/money/operations';

/** An empty `legalEntityId` stands for all legal entities, here and in the queries. */
type MoneyPeriod = { from: string; to: string; legalEntityId: string };

const filterOf = ({ from, to, legalEntityId }: MoneyPeriod) => ({
  from,
  to,
  legalEntityId: legalEntityId || undefined,
});

export const moneyQueries = {
  balances: (legalEntityId: string) => ({
    queryKey: ['moneyBalances', legalEntityId],
    queryFn: () => accountBalances(legalEntityId || undefined),
  }),
  operations: (period: MoneyPeriod, type: OperationType | '' = '') => ({
    queryKey: ['moneyOperations', period.from, period.to, type, period.legalEntityId],
    queryFn: () => listOperations({ ...filterOf(period), type: type || undefined }),
  }),
  itemDrilldown: (itemId: string, period: MoneyPeriod) => ({
    queryKey: ['moneyItemDrilldown', itemId, period.from, period.to, period.legalEntityId],
    queryFn: () => listOperationsByItem(itemId, filterOf(period)),
  }),
  myCashShift: queryOptions({ queryKey: ['myCashShift'], queryFn: getMyOpenShift }),
  cashLocations: { queryKey: ['cashLocations'], queryFn: listCashLocations },
};
