import { accountsQuery } from '@/data/directories';
import { formatLocalYmd } from '@/format/localDate';
import { prefetch, queryClient } from '@/lib/queryClient';
import { normalizeProfile, profileQuery } from '@/session/useAuthProfile';
import { useLegalEntityFilterStore } from '@/stores/legalEntityFilterStore';
import { moneyQueries } from './moneyQueries';

/** Prefetches what the first card shows. */
export async function prefetchMoney() {
  const filter = useLegalEntityFilterStore.getState();
  const profile = normalizeProfile(queryClient.getQueryData(profileQuery.queryKey));
  const legalEntityId =
    filter.legalEntityId || (filter.touched ? '' : (profile?.defaultLegalEntityId ?? ''));
  const today = formatLocalYmd(new Date());
  await Promise.all([
    prefetch(moneyQueries.balances(legalEntityId)),
    prefetch(accountsQuery(legalEntityId)),
    prefetch(moneyQueries.operations({ from: today, to: today, legalEntityId })),
  ]);
}
