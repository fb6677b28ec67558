import { apiRequest } from '@/lib/apiClient';
import { query, withQuery } from '@/lib/apiPath';

export type AppealType = 'question' | 'request' | 'complaint' | 'idea';
export type AppealStatus =
  'under_review_until' | 'in_progress' | 'reviewed' | 'approved' | 'rejected';
export type AddresseeRole = 'manager' | 'admin' | 'owner';

export type Appeal = {
  id: string;
  type: AppealType;
  body?: string | null;
  /** The company's list carries the start of the text. */
  bodyPreview?: string | null;
  addresseeRole?: AddresseeRole | null;
  addresseeUserId?: string | null;
  addresseeUserName?: string | null;
  authorUserName?: string | null;
  status: AppealStatus;
  resultComment?: string | null;
  createdAt: string;
  dueAt?: string | null;
  resolvedAt?: string | null;
};

export type AppealsAnalytics = {
  totals?: Partial<Record<AppealStatus, number>> | null;
  overdueOpen?: number | null;
  avgResolutionHours?: number | string | null;
};

/** The "?" stays also without a filter. */
export const listCompanyAppeals = (
  filter: { status?: AppealStatus; type?: AppealType; limit?: number; offset?: number } = {},
) =>
  apiRequest<{ items: Appeal[]; total: number }>(
    `/people/company-appeals?${query(filter, 'status', 'type', 'limit', 'offset')}`,
    'GET',
  );

export const getAppealsAnalytics = (from?: string, to?: string) =>
  apiRequest<AppealsAnalytics>(
    withQuery('/people/appeals-analytics', query({ from, to }, 'from', 'to')),
    'GET',
  );
