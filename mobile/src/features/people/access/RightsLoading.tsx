import { AppText } from '@/components/display/AppText';
import { FailedState, type LoadableQuery } from '@/components/lists/ListState';

/** Stands in the place of a member's rights until they have been read. */
export function RightsLoading({ query }: { query: LoadableQuery & { error: Error | null } }) {
  if (!query.isError) return <AppText tone="textMuted">Загрузка текущих прав…</AppText>;
  return <FailedState error={query.error} busy={query.isFetching} onRetry={query.refetch} />;
}
