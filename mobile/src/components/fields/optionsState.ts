import type { LoadableQuery } from '@/components/lists/ListState';

export const OPTIONS_FAILED = 'Не удалось загрузить список';

/** Options that have loaded stay usable during a refetch. A disabled query is in neither state. */
export function optionsState(query: LoadableQuery | undefined) {
  if (!query || query.data !== undefined) return { loading: false, failed: false };
  const loading = Boolean(query.isFetching);
  return { loading, failed: query.isError && !loading };
}
