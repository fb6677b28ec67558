/*
 * Manages document templates and produces documents from server-side samples. Template calls are
 * ordinary reads and writes by id. Sample generation sends one kind of request to a preview, a
 * finalize and an export endpoint; the export adds a format and returns a file, handled by the
 * same converter as other exports.
 */
import { apiPostJsonBlobWithMeta, apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';
import { getList } from '../lists';
import { toDocumentExportFile } from './files';

/** The text is under `content` in older templates. */
export type DocumentTemplate = {
  id: string;
  name: string;
  type: string;
  contentOrFileRef?: string | null;
  content?: string | null;
};

/**
 * Writes use `contentOrFileRef` alone. When editing an older template, take its text from
 * `content` and send it under this name.
 */
type DocumentTemplateBody = { type: string; name: string; contentOrFileRef: string };

/** A sample file that the server can fill in. */
export type TemplateSample = { key: string; name?: string | null };

export type TemplateSampleRequest = {
  type: string;
  title: string;
  legalEntityId?: string | null;
  counterpartyId?: string | null;
  templateKey?: string | null;
};

/** `status` is "matched_sample", "blocked_validation", "no_sample_match" or another word. */
export type TemplateSampleResult = {
  status: string;
  documentId?: string | null;
  reason?: string | null;
  validation?: { critical?: string[] | null } | null;
};

export const listTemplates = (type?: string) =>
  getList<DocumentTemplate>(withQuery('/documents/templates', query({ type }, 'type')));

export const getTemplate = (templateId: string) =>
  apiRequest<DocumentTemplate>(path`/documents/templates/${templateId}`, 'GET');

export const createTemplate = (template: DocumentTemplateBody) =>
  apiRequest('/documents/templates', 'POST', template);

/**
 * Takes any subset of the fields, so unchanged ones can be left out.
 */
export const updateTemplate = (templateId: string, patch: Partial<DocumentTemplateBody>) =>
  apiRequest(path`/documents/templates/${templateId}`, 'PATCH', patch);

export const deleteTemplate = (templateId: string) =>
  apiRequest(path`/documents/templates/${templateId}`, 'DELETE');

/**
 * With no options an empty object is still posted, and the choice of name and type is left to the
 * server.
 */
export const saveDocumentAsTemplate = (
  documentId: string,
  body: { name?: string; type?: string; includePayload?: boolean } = {},
) => apiRequest(path`/documents/${documentId}/save-as-template`, 'POST', body);

export const listTemplateSamples = () => getList<TemplateSample>('/documents/template-samples');

/**
 * Takes the same request and gives the same result type as the finalize call; only the endpoint
 * differs, so one request object can serve both.
 */
export const previewTemplateSampleGeneration = (request: TemplateSampleRequest) =>
  apiRequest<TemplateSampleResult>('/documents/template-samples/preview', 'POST', request);

export const finalizeTemplateSampleGeneration = (request: TemplateSampleRequest) =>
  apiRequest<TemplateSampleResult>('/documents/template-samples/finalize', 'POST', request);

/**
 * The whole request, `format` included, is the JSON body, whereas a stored document's export puts
 * the format in the query. The type admits only "pdf".
 */
export const fetchTemplateSampleFinalExportFile = async (
  request: TemplateSampleRequest & { format: 'pdf' },
) =>
  toDocumentExportFile(
    await apiPostJsonBlobWithMeta('/documents/template-samples/final-export', request),
  );
