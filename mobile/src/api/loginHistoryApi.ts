/*
 * Reads the login history in portions, optionally narrowed by user and period. The listed keys
 * alone go into the query, so a new filter field has to be named there too.
 */
import { apiRequest } from '@/lib/apiClient';
import { query, withQuery } from '@/lib/apiPath';

export type LoginHistoryEntry = {
  id: string;
  occurredAt: string;
  userId: string;
  userName: string;
  userEmail: string;
  source: string;
  userAgent: string;
  ip: string;
};

type LoginHistoryFilter = {
  userId?: string;
  from?: string;
  to?: string;
  limit?: number;
  offset?: number;
};

export const fetchLoginHistory = (filter: LoginHistoryFilter) =>
  apiRequest<{ items: LoginHistoryEntry[]; total: number }>(
    withQuery('/auth/login-history', query(filter, 'userId', 'from', 'to', 'limit', 'offset')),
    'GET',
  );
