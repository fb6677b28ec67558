import { type FetchQueryOptions, QueryClient, type QueryKey } from '@tanstack/react-query';
import { painted } from './afterPaint';

/** The app's one cache of server data. */
export const queryClient = new QueryClient({
  defaultOptions: {
    // Without a network a request fails and says so: by default a browser would wait in silence.
    queries: { retry: 1, staleTime: 30_000, networkMode: 'always' },
    mutations: { networkMode: 'always' },
  },
});

/** Fetches anew what lies under these keys, one after another: all of it is fresh in the end. */
export async function refresh(...keys: readonly QueryKey[]) {
  for (const queryKey of keys) await queryClient.invalidateQueries({ queryKey });
}

/**
 * A query for what a page begins with. A first answer is asked for at once; where an earlier one can
 * be shown, that is painted first: to send a request takes as long as to draw a row.
 */
export const openingQuery = <Answer>(queryKey: QueryKey, ask: () => Promise<Answer>) => ({
  queryKey,
  queryFn: () => (queryClient.getQueryData(queryKey) === undefined ? ask() : painted().then(ask)),
});

/** Has an answer there before it is needed. The screen shows it at once, and still asks anew. */
export async function prepare<Answer>(
  query: Pick<FetchQueryOptions<Answer>, 'queryKey' | 'queryFn'>,
) {
  await queryClient.prefetchQuery(query);
  const { queryKey } = query;
  await queryClient.invalidateQueries({ queryKey, exact: true, refetchType: 'none' });
}
