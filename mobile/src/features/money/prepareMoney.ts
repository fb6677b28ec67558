import { formatLocalYmd } from '@/format/localDate';
import { prepare } from '@/lib/queryClient';
import { accountsQuery, balancesQuery } from './state/useMoneyDirectories';
import { prepareLegalEntity } from './state/useMoneyFilters';
import { operationsPreviewQuery } from './state/useMoneyOperations';

/** Asks for what the first card shows, before the page is opened. */
export async function prepareMoney() {
  const legalEntityId = await prepareLegalEntity();
  const today = formatLocalYmd(new Date());
  const period = { from: today, to: today, legalEntityId };
  await Promise.all([
    prepare(balancesQuery(legalEntityId)),
    prepare(accountsQuery(legalEntityId)),
    prepare(operationsPreviewQuery(period)),
  ]);
}
