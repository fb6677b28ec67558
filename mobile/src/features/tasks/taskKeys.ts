import type { QueryClient } from '@tanstack/react-query';

/** The names under which tasks lie in the cache. `all` covers every list and every summary. */
export const taskKeys = {
  all: ['tasks'],
  list: (...filter: unknown[]) => ['tasks', ...filter],
  summary: (...filter: unknown[]) => ['tasks', 'summary', ...filter],
  one: (taskId: string | null) => ['task', taskId],
  processContext: (taskId: string | null) => ['taskProcessContext', taskId],
} as const satisfies Record<string, unknown>;

/** One after another, each awaited: what they name is fresh when the promise is done. */
export async function refresh(queryClient: QueryClient, ...keys: readonly (readonly unknown[])[]) {
  for (const queryKey of keys) await queryClient.invalidateQueries({ queryKey });
}
