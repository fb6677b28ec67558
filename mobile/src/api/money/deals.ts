import { apiRequest } from '@/lib/apiClient';
import { path, query } from '@/lib/apiPath';

export type Deal = {
  id: string;
  name: string;
  counterpartyId?: string | null;
  counterpartyName?: string | null;
  plannedExecutionAt?: string | null;
  amount?: number | string | null;
  statusName?: string | null;
};

/** One of the company's own statuses. */
export type DealStatus = { id: string; name: string };

type DealFilter = {
  counterpartyId?: string;
  statusId?: string;
  ownerUserId?: string;
  from?: string;
  to?: string;
  q?: string;
  limit?: number;
  offset?: number;
};

export type DealDocumentStage = 'contract' | 'invoice' | 'upd';

export type DealDocumentLink = {
  /** Of the link, not of the document. */
  id: string;
  documentId?: string | null;
  document?: {
    id: string;
    title: string;
    status?: string | null;
    createdAt?: string | null;
    updatedAt?: string | null;
  } | null;
  /** Stands in where `document` is absent. */
  title?: string | null;
  stage: DealDocumentStage;
  createdAt: string;
};

export const listDeals = (filter: DealFilter = {}) =>
  apiRequest<{ items?: Deal[] | null }>(
    `/money/deals?${query(
      filter,
      'counterpartyId',
      'statusId',
      'ownerUserId',
      'from',
      'to',
      'q',
      'limit',
      'offset',
    )}`,
    'GET',
  );

export const deleteDeal = (dealId: string) => apiRequest(path`/money/deals/${dealId}`, 'DELETE');

export const listDealStatuses = () => apiRequest<DealStatus[]>('/money/deal-statuses', 'GET');

export const listDealDocuments = (dealId: string) =>
  apiRequest<DealDocumentLink[] | { items: DealDocumentLink[] }>(
    path`/money/deals/${dealId}/documents`,
    'GET',
  );

/** Detaches the document, which itself stays. */
export const deleteDealDocument = (dealId: string, linkId: string) =>
  apiRequest(path`/money/deals/${dealId}/documents/${linkId}`, 'DELETE');

export const generateDealDocument = (dealId: string, options: { stage: DealDocumentStage }) =>
  apiRequest(path`/money/deals/${dealId}/documents/generate`, 'POST', options);

export const refreshDealDocuments = (dealId: string) =>
  apiRequest(path`/money/deals/${dealId}/documents/refresh`, 'POST', {});

/** Takes the id of the document, not of its link. */
export const aiRebuildDealDocument = (dealId: string, documentId: string) =>
  apiRequest(path`/money/deals/${dealId}/documents/${documentId}/ai-rebuild`, 'POST', {});
