import { apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';
import type { OperationType } from './operations';

/** An article of income or expense. */
export type MoneyItem = {
  id: string;
  name: string;
  type: OperationType;
  /** "ai" for an article that the assistant created. */
  source?: string | null;
  createdAt?: string | null;
  updatedAt?: string | null;
};

export const listItems = (type?: OperationType) =>
  apiRequest<MoneyItem[]>(withQuery('/money/items', query({ type }, 'type')), 'GET');

export type NewMoneyItem = { name: string; type: OperationType };

export const createItem = (item: NewMoneyItem) =>
  apiRequest<MoneyItem>('/money/items', 'POST', item);

export const updateMoneyItem = (itemId: string, patch: { name?: string }) =>
  apiRequest(path`/money/items/${itemId}`, 'PATCH', patch);

export const deleteMoneyItem = (itemId: string) =>
  apiRequest(path`/money/items/${itemId}`, 'DELETE');
