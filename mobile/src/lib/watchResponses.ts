import type { Query } from '@tanstack/react-query';
import { queryClient } from './queryClient';

/**
 * Calls `onResponse` for each response or change in the cache, with what `read` makes of it and of the
 * one before, if there was one. Also of those that arrived before this was called: a module is only
 * evaluated on its first use.
 */
export function watchResponses<Result>(
  read: (data: unknown) => Result,
  onResponse: (query: Query, now: Result, before: Result | undefined) => void,
) {
  const known = new WeakMap<Query, Result>();
  const cache = queryClient.getQueryCache();
  for (const query of cache.getAll()) {
    if (query.state.data !== undefined) known.set(query, read(query.state.data));
  }
  cache.subscribe((event) => {
    if (event.type !== 'updated' || event.action.type !== 'success') return;
    const { query } = event;
    const before = known.get(query);
    const now = read(query.state.data);
    known.set(query, now);
    onResponse(query, now, before);
  });
  return known;
}
