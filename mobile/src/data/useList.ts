import { type QueryKey, useQuery } from '@tanstack/react-query';
import { asItems } from '@/lib/asItems';

type ListQuery<T> = {
  queryKey: QueryKey;
  queryFn: () => Promise<T[] | { items?: T[] | null } | null>;
};

const NONE: never[] = [];

const presentItems = <T>(response: Parameters<typeof asItems<T>>[0]) =>
  asItems(response).filter(Boolean);

/**
 * A list from the server, bare or under `items`. `items` keeps its identity until the response
 * changes; `query` tells an empty list from one that is loading or has failed.
 */
export function useList<T>({ queryKey, queryFn }: ListQuery<T>, enabled = true) {
  const query = useQuery({ queryKey, queryFn, enabled, select: presentItems<T> });
  const items: T[] = query.data ?? NONE;
  return { items, query };
}
