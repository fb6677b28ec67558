/*
 * Manages bank and МойСклад connections, the rules that categorize money operations, and the view
 * of synchronization runs and their queue. Both kinds of connection can be synchronized through
 * the queue or by a call that does the work before it responds. The enqueue calls have no typed
 * result, so their outcome has to be read afterwards, from the list of runs or from the
 * connection's own last-sync fields.
 */
import { apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';

/**
 * Reason and message are both optional, so code that explains a false `ready` needs a text of its
 * own to fall back on.
 */
export type SyncReadiness = {
  ready: boolean;
  /** "fixture" runs on demo data. */
  mode?: string | null;
  reason?: string | null;
  message?: string | null;
};

/**
 * A stored connection may have no legal entity, although createBankConnection requires one.
 */
export type BankConnection = {
  id: string;
  legalEntityId: string | null;
  provider: string;
  label?: string | null;
  /** "draft" (not yet authorized), "active", "revoked", "error" or another code. */
  status: string;
  lastSyncStartedAt?: string | null;
  lastSyncFinishedAt?: string | null;
  lastSyncError?: string | null;
  hasAccessToken?: boolean | null;
  oauthExpiresAt?: string | null;
  /**
   * Each level may be null, so the masked number is read as
   * metadataJson?.sber?.accountNumberMasked.
   */
  metadataJson?: { sber?: { accountNumberMasked?: string | null } | null } | null;
  syncReadiness?: SyncReadiness | null;
};

export type CategorizationMatchMode = 'contains' | 'regex';

export type CategorizationDirectionScope = 'income' | 'expense' | 'both';

/**
 * Creating and updating share this body, so an update sends the whole rule and not just the
 * changed fields.
 */
export type CategorizationRulePayload = {
  /**
   * Holds a pattern instead of a plain piece of text when matchMode is "regex".
   */
  matchSubstring: string;
  matchMode: CategorizationMatchMode;
  /** Null: all legal entities. */
  legalEntityId: string | null;
  /** Null: the account from the connection's settings. */
  accountId: string | null;
  itemId: string;
  priority: number;
  directionScope: CategorizationDirectionScope;
};

/**
 * A stored rule may have no priority while the payload demands a number, so an edited rule needs
 * one before it is sent back.
 */
export type CategorizationRule = Omit<CategorizationRulePayload, 'priority'> & {
  id: string;
  priority: number | null;
};

export type IntegrationSyncRun = {
  id: string;
  provider: string;
  status: 'queued' | 'running' | 'succeeded' | 'failed';
  /**
   * A counter that is missing or null is unknown, which is not the same as a count of zero.
   */
  cursorJson?: {
    transactionCount?: number | null;
    applied?: number | null;
    skippedDuplicate?: number | null;
    watermarkIso?: string | null;
    demo?: boolean | null;
  } | null;
  startedAt?: string | null;
  finishedAt?: string | null;
  errorCode?: string | null;
  errorMessage?: string | null;
};

/**
 * Flags may be missing or null as well as false, so a check for readiness should look for an
 * explicit true.
 */
export type QueueHealth = {
  enabled?: boolean | null;
  error?: string | null;
  worker?: { configured?: boolean | null; ready?: boolean | null } | null;
};

/**
 * The token is sent when the connection is created and is not among the fields read back; hasToken
 * stands in for it.
 */
export type MoyskladConnection = {
  id: string;
  legalEntityId: string;
  /** "active", "disabled" or another code. */
  status: string;
  hasToken?: boolean | null;
  lastSyncFinishedAt?: string | null;
  lastSyncError?: string | null;
};

/**
 * An empty or missing id drops the parameter, and the bare path is requested.
 */
export const listBankConnections = (legalEntityId?: string) =>
  apiRequest<BankConnection[]>(
    withQuery('/integration/bank-connections', query({ legalEntityId }, 'legalEntityId')),
    'GET',
  );

export const createBankConnection = (body: {
  legalEntityId: string;
  provider: string;
  label: string | null;
}) => apiRequest('/integration/bank-connections', 'POST', body);

/**
 * The number is sent in full, while BankConnection exposes a masked one.
 */
export const patchBankConnection = (id: string, body: { sberAccountNumber: string }) =>
  apiRequest(path`/integration/bank-connections/${id}`, 'PATCH', body);

/**
 * Only fetches the address; the caller has to take the user there.
 */
export const getSberOAuthAuthorizeUrl = (connectionId: string) =>
  apiRequest<{ authorizeUrl: string }>(
    withQuery('/integration/sber/oauth/authorize-url', query({ connectionId }, 'connectionId')),
    'GET',
  );

export const enqueueBankSberSync = (id: string) =>
  apiRequest(path`/integration/bank-connections/${id}/sync/enqueue`, 'POST', {});

/** Files the bank's transactions as money operations before it responds. */
export const applySberBankToMoney = (id: string) =>
  apiRequest<{ applied: number; skippedDuplicate: number; transactionCount: number }>(
    path`/integration/bank-connections/${id}/sber/apply`,
    'POST',
    {},
  );

export const listCategorizationRules = () =>
  apiRequest<CategorizationRule[]>('/money/categorization-rules', 'GET');

export const createCategorizationRule = (body: CategorizationRulePayload) =>
  apiRequest('/money/categorization-rules', 'POST', body);

export const updateCategorizationRule = (id: string, body: CategorizationRulePayload) =>
  apiRequest(path`/money/categorization-rules/${id}`, 'PATCH', body);

export const deleteCategorizationRule = (id: string) =>
  apiRequest(path`/money/categorization-rules/${id}`, 'DELETE');

/**
 * A call without an argument asks for ?limit=15.
 */
export const listIntegrationSyncRuns = (limit = 15) =>
  apiRequest<IntegrationSyncRun[]>(
    withQuery('/integration/sync/runs', query({ limit }, 'limit')),
    'GET',
  );

/** `queued` is false when the check already ran. */
export const runIntegrationDryRun = () =>
  apiRequest<{ queued: boolean }>('/integration/sync/dry-run', 'POST', {});

export const getQueueHealth = () => apiRequest<QueueHealth>('/integration/queue/health', 'GET');

export const listMoyskladConnections = (legalEntityId?: string) =>
  apiRequest<MoyskladConnection[]>(
    withQuery('/integration/moysklad-connections', query({ legalEntityId }, 'legalEntityId')),
    'GET',
  );

/**
 * The defaults object is required even when it has no keys, and its content is not checked by the
 * type.
 */
export const createMoyskladConnection = (body: {
  legalEntityId: string;
  token: string;
  moyskladOrganizationId?: string;
  metadataJson: { defaults: Record<string, unknown> };
}) => apiRequest('/integration/moysklad-connections', 'POST', body);

export const patchMoyskladConnection = (id: string, body: { status: 'active' | 'disabled' }) =>
  apiRequest(path`/integration/moysklad-connections/${id}`, 'PATCH', body);

/**
 * The await makes the promise settle with the request, so a failure reaches the caller; `void`
 * then drops the response body. Without the await the function would resolve at once and the
 * failure would go unhandled.
 */
export const deleteMoyskladConnection = async (id: string): Promise<void> =>
  void (await apiRequest(path`/integration/moysklad-connections/${id}`, 'DELETE'));

/** Succeeds when МойСклад accepts the stored token. */
export const verifyMoyskladConnection = (id: string) =>
  apiRequest(path`/integration/moysklad-connections/${id}/verify`, 'POST', {});

export const enqueueMoyskladSync = (id: string) =>
  apiRequest(path`/integration/moysklad-connections/${id}/sync/enqueue`, 'POST', {});

/** The synchronization runs before the response comes. */
export const syncMoyskladNow = (id: string) =>
  apiRequest(path`/integration/moysklad-connections/${id}/sync/now`, 'POST', {});
