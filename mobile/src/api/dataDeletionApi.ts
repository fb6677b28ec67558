/*
 * Covers requests to delete personal data, from filing one through listing to the decision, plus a
 * cleanup of old records. The id from the list is what the decision call needs.
 */
import { apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';

export type DataDeletionStatus = 'pending' | 'approved' | 'rejected' | 'executed';

export type DataDeletionRequest = {
  id: string;
  userId: string;
  status: DataDeletionStatus;
  createdAt: string;
  processedAt: string | null;
};

/**
 * A decision cannot set a request back to "pending". `reason` has to be passed even when there is
 * none, as null.
 */
export type DataDeletionDecision = {
  status: Exclude<DataDeletionStatus, 'pending'>;
  reason: string | null;
};

type RetentionOptions = {
  deletionRequestsOlderThanDays?: number;
  refreshTokensOlderThanDays?: number;
};

export const requestDataDeletion = () => apiRequest('/auth/request-data-deletion', 'POST');

export const listDataDeletionRequests = (status?: DataDeletionStatus) =>
  apiRequest<DataDeletionRequest[]>(
    withQuery('/auth/data-deletion-requests', query({ status }, 'status')),
    'GET',
  );

export const processDataDeletionRequest = (id: string, body: DataDeletionDecision) =>
  apiRequest(path`/auth/data-deletion-requests/${id}/process`, 'POST', body);

/**
 * The limits travel in the query string although this is a POST. Omitted ones are not sent, but a
 * zero is, so do not use zero to mean "no limit given".
 */
export const runRetentionCleanup = (options: RetentionOptions = {}) =>
  apiRequest(
    withQuery(
      '/auth/retention/cleanup',
      query(options, 'deletionRequestsOlderThanDays', 'refreshTokensOlderThanDays'),
    ),
    'POST',
  );
