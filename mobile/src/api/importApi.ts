/*
 * Drives an import session on the backend: it is created for a template version, given a file,
 * then parsed, analyzed, mapped and previewed by separate calls before a commit or a rollback.
 * Nothing is kept here, so the session id is what links the calls. The functions do not enforce an
 * order either; the caller has to follow the session's status.
 */
import { apiGetBlobWithMeta, apiPostForm, apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';
import { formOfFiles, type PickedFile } from '@/lib/multipart';

export type ImportTemplateVersion = 'counterparties_v1' | 'inventory_v1' | 'crm_v1' | 'money_v1';

export type ImportSessionStatus =
  | 'draft'
  | 'files_received'
  | 'uploaded'
  | 'parsed'
  | 'analyzed'
  | 'mapped'
  | 'preview_ready'
  | 'awaiting_user'
  | 'committing'
  | 'committed'
  | 'commit_failed'
  | 'rolled_back';

/**
 * Rows and errors both carry a row number, which ties an error to its data.
 */
export type ImportParseOutcome = {
  templateVersion: string;
  kind: string;
  rows: { row: number; data: Record<string, unknown> }[];
  errors: { row: number; column?: string | null; code: string; message: string }[];
};

/** As the backend keeps it: nothing is certain to be there. */
export type ImportParseResponse = Partial<ImportParseOutcome>;

/**
 * A payload that is set may still lack rows or errors, because it holds the partial form of the
 * outcome.
 */
export type ImportSession = {
  id: string;
  status: ImportSessionStatus;
  errorSummary?: string | null;
  parsedPayload?: ImportParseResponse | null;
  committedAt?: string | null;
};

export type ImportColumnMapping = {
  id: string;
  sourceColumn: string;
  /** Null: the column is not used. */
  targetField: string | null;
};

export type ImportPreview = { mappings?: ImportColumnMapping[] | null; items?: unknown[] | null };

export type ImportIssue = {
  id: string;
  severity: string;
  rowNumber?: number | null;
  message: string;
  /** The prepared record that can be marked as resolved. */
  itemId?: string | null;
};

export const createImportSession = (templateVersion: ImportTemplateVersion) =>
  apiRequest<ImportSession>('/import/sessions', 'POST', { templateVersion });

export const getImportSession = (id: string) =>
  apiRequest<{ session: ImportSession }>(path`/import/sessions/${id}`, 'GET');

/**
 * The file goes as a multipart form under the field name "file". One without a type is labelled
 * application/octet-stream.
 */
export const uploadImportFile = (id: string, file: PickedFile) =>
  apiPostForm(path`/import/sessions/${id}/files`, formOfFiles('file', file));

export const parseImportSession = (id: string) =>
  apiRequest<ImportParseResponse>(path`/import/sessions/${id}/parse`, 'POST', {});

export const analyzeImportSession = (id: string) =>
  apiRequest(path`/import/sessions/${id}/analyze`, 'POST', {});

export const mapImportSession = (id: string) =>
  apiRequest(path`/import/sessions/${id}/map`, 'POST', {});

export const buildPreviewImportSession = (id: string) =>
  apiRequest(path`/import/sessions/${id}/preview`, 'POST', {});

/**
 * Reads the preview that the POST to the same path builds. The defaults put both numbers in the
 * query, so a call with just the id s asks for ?page=1&limit=50.
 */
export const getPreviewImportSession = (id: string, page = 1, limit = 50) =>
  apiRequest<ImportPreview>(
    withQuery(path`/import/sessions/${id}/preview`, query({ page, limit }, 'page', 'limit')),
    'GET',
  );

/**
 * A filter left out adds nothing to the query: { status: 'open' } gives ?status=open, and no
 * filters give the bare path.
 */
export const getImportIssues = (id: string, filters: { severity?: string; status?: string } = {}) =>
  apiRequest<ImportIssue[]>(
    withQuery(path`/import/sessions/${id}/issues`, query(filters, 'severity', 'status')),
    'GET',
  );

/**
 * The item id comes from an ImportIssue, where it may be null, so it has to be checked before the
 * call.
 */
export const resolveImportItem = (
  id: string,
  itemId: string,
  body: { decision: 'resolved'; note?: string; resolveIssues: boolean },
) => apiRequest(path`/import/sessions/${id}/items/${itemId}/resolve`, 'PATCH', body);

/**
 * The ids are left out of the body, so sourceColumn is what tells the columns apart. A null
 * targetField has to be written out to leave a column unused.
 */
export const patchImportMappings = (id: string, mappings: Omit<ImportColumnMapping, 'id'>[]) =>
  apiRequest(path`/import/sessions/${id}/mappings`, 'PATCH', { mappings });

/**
 * Carries just the status and progress, not the whole session. The progress may be missing, so a
 * display needs a fallback.
 */
export const getImportStatus = (id: string) =>
  apiRequest<{ status: ImportSessionStatus; progressPercent?: number | null }>(
    path`/import/sessions/${id}/status`,
    'GET',
  );

/**
 * There is a separate commit for each kind of record, and the caller has to choose the one that
 * fits the session's template version.
 */
export const commitImportCounterparties = (id: string) =>
  apiRequest(path`/import/sessions/${id}/commit-counterparties`, 'POST', {});

export const commitImportInventory = (id: string) =>
  apiRequest(path`/import/sessions/${id}/commit-inventory`, 'POST', {});

export const commitImportCrmContacts = (id: string) =>
  apiRequest(path`/import/sessions/${id}/commit-crm-contacts`, 'POST', {});

export const commitImportMoney = (id: string) =>
  apiRequest(path`/import/sessions/${id}/commit-money`, 'POST', {});

/** Undoes the stock changes of the commit. */
export const rollbackImportInventory = (id: string) =>
  apiRequest(path`/import/sessions/${id}/rollback-inventory`, 'POST', {});

/** Undoes the whole commit. */
export const rollbackImportSession = (id: string) =>
  apiRequest(path`/import/sessions/${id}/rollback`, 'POST', {});

export const exportImportReportCsv = (id: string) =>
  apiGetBlobWithMeta(path`/import/sessions/${id}/report.csv`);

export const exportImportReportPdf = (id: string) =>
  apiGetBlobWithMeta(path`/import/sessions/${id}/report.pdf`);
