/*
 * Covers the life of a document record: listing, search, creation, change, deletion, versions,
 * workflow hints and AI actions. Lists go through the shared `getPage` and `getList` helpers,
 * single records through `apiRequest`. The create and patch types are derived from `Document`, so
 * a change to its fields carries over to them. Many of the changing calls return an untyped
 * result, so callers reload the document to see its new state.
 */
import type { PeriodType } from '@/api/moneyApi';
import type { DOCUMENT_STATUS_RU } from '@/format/documentTypeLabels';
import { apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';
import { getList, getPage } from '../lists';

/**
 * The statuses are the keys of the label table, so adding a label there also adds a status here.
 * The import is for types alone and loads nothing at run time.
 */
export type DocumentStatus = keyof typeof DOCUMENT_STATUS_RU;
export type DocumentRegistryScope = 'general' | 'counterparty' | 'hr';
export type DocumentLifecycle = 'active' | 'dismissed' | 'completed';

/**
 * Mixed into the document, its payload and its patch. The same link can therefore stand both on
 * `document` and on `document.payload`, and the two may differ.
 */
type DocumentLinks = {
  legalEntityId?: string | null;
  counterpartyId?: string | null;
  projectId?: string | null;
  taskId?: string | null;
  operationId?: string | null;
};

export type DocumentPayload = DocumentLinks & {
  content?: string | null;
  creationPrompt?: string | null;
  employeeUserId?: string | null;
  source?: string | null;
  reusableTemplate?: boolean | null;
  periodType?: PeriodType | null;
  periodStart?: string | null;
  plannedIncome?: number | string | null;
  plannedExpense?: number | string | null;
  plannedProfit?: number | string | null;
  /**
   * Admits further keys as `unknown`, which must be narrowed before use. It also means that a
   * misspelt payload key compiles.
   */
  [key: string]: unknown;
};

export type Document = DocumentLinks & {
  id: string;
  title: string;
  type: string;
  status?: DocumentStatus | null;
  templateId?: string | null;
  expiresAt?: string | null;
  createdAt: string;
  updatedAt: string;
  payload?: DocumentPayload | null;
};

/**
 * `total` may be missing, so paging needs another way to notice the end.
 */
export type DocumentPage = { items: Document[]; total?: number };

/**
 * Zero and false are real values here and are sent: `createdByMe: false` becomes
 * `createdByMe=false`, and `limit: 0` becomes `limit=0`. Leave a field undefined to omit it. New
 * fields must also join the key list in `listDocuments`.
 */
type DocumentFilter = {
  type?: string;
  scope?: DocumentRegistryScope;
  lifecycle?: DocumentLifecycle;
  counterpartyId?: string;
  legalEntityId?: string;
  employeeUserId?: string;
  projectId?: string;
  createdByMe?: boolean;
  limit?: number;
  offset?: number;
};

/**
 * Only type and title are required. There is no status here; it can be set through a patch.
 */
export type NewDocument = Pick<Document, 'type' | 'title'> &
  Partial<
    Pick<Document, 'templateId' | 'legalEntityId' | 'counterpartyId' | 'projectId' | 'payload'>
  >;

/**
 * Takes the task and operation links as well, which a new document does not accept.
 */
export type DocumentPatch = DocumentLinks &
  Partial<Pick<Document, 'title' | 'type' | 'status' | 'payload'>>;

/**
 * The server decides which status changes are possible and supplies a label for each. Offer those
 * rather than working out the moves on the client.
 */
export type DocumentWorkflowContext = {
  nextStepHint?: string | null;
  allowedTransitions?: { status: DocumentStatus; label: string }[] | null;
  linkedTask?: { id: string; title?: string | null } | null;
  linkedOperation?: {
    id: string;
    type: 'income' | 'expense';
    amount: number | string;
    currency?: string | null;
  } | null;
};

/** Older responses call the version `number`. */
export type DocumentVersion = {
  id: string;
  version?: number | null;
  number?: number | null;
  createdAt?: string | null;
  updatedAt?: string | null;
};

export type DocumentAnalysisMode =
  'risk_summary' | 'clause_check' | 'reminder_plan' | 'next_actions';

export const listDocuments = (filter: DocumentFilter = {}) =>
  getPage<Document>(
    withQuery(
      '/documents',
      query(
        filter,
        'type',
        'scope',
        'lifecycle',
        'counterpartyId',
        'legalEntityId',
        'employeeUserId',
        'projectId',
        'createdByMe',
        'limit',
        'offset',
      ),
    ),
  );

/** All three parameters are always sent, even an empty `q`. */
export const searchDocuments = (q: string, limit = 20, offset = 0) =>
  getPage<Document>(
    `/documents/search?${new URLSearchParams({ q, limit: String(limit), offset: String(offset) })}`,
  );

/**
 * Takes only the end of the period; no start is sent.
 */
export const listExpiringDocuments = (to: string) =>
  getList<Document>(withQuery('/documents/expiring', query({ to }, 'to')));

export const getDocument = (documentId: string) =>
  apiRequest<Document>(path`/documents/${documentId}`, 'GET');

export const createDocument = (document: NewDocument) =>
  apiRequest<Document>('/documents', 'POST', document);

export const updateDocument = (documentId: string, patch: DocumentPatch) =>
  apiRequest(path`/documents/${documentId}`, 'PATCH', patch);

export const deleteDocument = (documentId: string) =>
  apiRequest(path`/documents/${documentId}`, 'DELETE');

export const getDocumentWorkflowContext = (documentId: string) =>
  apiRequest<DocumentWorkflowContext>(path`/documents/${documentId}/workflow-context`, 'GET');

export const listDocumentVersions = (documentId: string) =>
  apiRequest<DocumentVersion[]>(path`/documents/${documentId}/versions`, 'GET');

/**
 * Takes version numbers, not the ids of `DocumentVersion`. A null or missing side is left out of
 * the URL: null and 2 give `?rightVersion=2`.
 */
export const compareDocumentVersions = (
  documentId: string,
  versions: { leftVersion?: number | null; rightVersion?: number | null } = {},
) =>
  apiRequest(
    withQuery(
      path`/documents/${documentId}/versions/compare`,
      query(versions, 'leftVersion', 'rightVersion'),
    ),
    'GET',
  );

/**
 * Posts an empty object, since there are no options to send. The summary call does the same.
 */
export const generateAiDocumentContent = (documentId: string) =>
  apiRequest(path`/documents/${documentId}/generate-ai-content`, 'POST', {});

export const summarizeDocument = (documentId: string) =>
  apiRequest(path`/documents/${documentId}/summary`, 'POST', {});

/**
 * Mode and question are both optional and independent; with neither, an empty object is sent.
 */
export const analyzeDocument = (
  documentId: string,
  body: { mode?: DocumentAnalysisMode; question?: string } = {},
) => apiRequest(path`/documents/${documentId}/analyze`, 'POST', body);
