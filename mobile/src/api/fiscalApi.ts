/*
 * Lists fiscal receipts, provider connections and the log of webhook checks, and manages the
 * connections. Keys go to the server in a request body when a connection is created or its key is
 * rotated; reading a connection gives only flags and a version number. The functions hold no
 * state, so list the connections again after a change.
 */
import { apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';

/** Webhook keys never come back, only whether they are stored. */
export type FiscalConnection = {
  id: string;
  legalEntityId?: string | null;
  provider: string;
  providerCompanyRef: string;
  /** "active", "disabled" or another code. */
  status: string;
  keyVersion?: number | null;
  hasActiveKey?: boolean | null;
  hasNextKey?: boolean | null;
};

/**
 * `amount` is text, so convert it before calculating, and show it together with its own
 * `currency`.
 */
export type FiscalReceipt = {
  id: string;
  receivedAt: string;
  provider: string;
  amount: string;
  currency: string;
  status: string;
  receiptNumber?: string | null;
  fiscalDocumentNumber?: string | null;
  /** The money operation that was made of the receipt. */
  operationId?: string | null;
};

/**
 * `verificationResult` tells whether the check passed; `reasonCode` may be absent in either case.
 */
export type FiscalWebhookAuditEntry = {
  id: string;
  receivedAt: string;
  provider: string;
  providerCompanyRef: string;
  verificationResult: boolean;
  reasonCode?: string | null;
};

/**
 * Asks for 100 receipts unless told otherwise. There is no offset, so a larger limit is the only
 * way to request more.
 */
export const listFiscalReceipts = (limit = 100) =>
  apiRequest<FiscalReceipt[]>(withQuery('/fiscal/receipts', query({ limit }, 'limit')), 'GET');

/**
 * A blank id is dropped like a missing one, so the request then covers every connection.
 */
export const listFiscalConnections = (legalEntityId?: string) =>
  apiRequest<FiscalConnection[]>(
    withQuery('/fiscal/connections', query({ legalEntityId }, 'legalEntityId')),
    'GET',
  );

/**
 * A connection can only be created as "active" and needs its first key at once; disabling it is a
 * later change.
 */
export const createFiscalConnection = (body: {
  legalEntityId: string;
  provider: string;
  providerCompanyRef: string;
  status: 'active';
  activeKey: string;
}) => apiRequest('/fiscal/connections', 'POST', body);

/** The backend takes changes of a connection as a POST. */
export const patchFiscalConnection = (id: string, body: { status: 'active' | 'disabled' }) =>
  apiRequest(path`/fiscal/connections/${id}`, 'POST', body);

/**
 * Sends the key in the body, which keeps it out of the URL.
 */
export const rotateFiscalConnectionKey = (id: string, nextKey: string) =>
  apiRequest(path`/fiscal/connections/${id}/rotate-key`, 'POST', { nextKey });

export const listFiscalWebhookAudit = (limit = 100) =>
  apiRequest<FiscalWebhookAuditEntry[]>(
    withQuery('/fiscal/webhook-audit', query({ limit }, 'limit')),
    'GET',
  );
