import {
  type FetchQueryOptions,
  matchQuery,
  type Query,
  QueryClient,
  type QueryKey,
} from '@tanstack/react-query';
import { painted } from './afterPaint';

/** The app's one cache of server data. */
export const queryClient = new QueryClient({
  defaultOptions: {
    // Without a network a request fails and says so: by default a browser would wait in silence.
    queries: { retry: 1, staleTime: 30_000, networkMode: 'always' },
    mutations: { networkMode: 'always' },
  },
});

export const isUnder = (keys: readonly QueryKey[], query: Query) =>
  keys.some((queryKey) => matchQuery({ queryKey }, query));

/** Refetches the matching queries after a change. A response from before the change never wins. */
export async function refreshWhere(matches: (query: Query) => boolean) {
  // Invalidation alone restarts only a refetch that is on screen. It would join a first load, and
  // an unobserved request would still arrive and count as fresh.
  void queryClient.cancelQueries({
    predicate: (query) => matches(query) && (query.state.data === undefined || !query.isActive()),
  });
  await queryClient.invalidateQueries({ predicate: matches });
}

/** Refetches the queries under these key prefixes. It never rejects: a query keeps its own error. */
export const refresh = (...keys: readonly QueryKey[]) =>
  refreshWhere((query) => isUnder(keys, query));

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
