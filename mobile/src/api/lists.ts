import { apiRequest } from '@/lib/apiClient';
import { asItems } from '@/lib/asItems';

type Page<T> = { items: T[]; total?: number | null };

/** Fetches a list that the backend may send bare or under `items`. */
export const getList = async <T>(requestPath: string): Promise<T[]> =>
  asItems(await apiRequest<T[] | Page<T> | null>(requestPath, 'GET'));

/** Fetches a page that the backend may also send as a bare list, which has no total. */
export async function getPage<T>(requestPath: string): Promise<Page<T>> {
  const response = await apiRequest<T[] | Page<T> | null>(requestPath, 'GET');
  return { items: asItems(response), total: Array.isArray(response) ? undefined : response?.total };
}
