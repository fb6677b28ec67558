import type { Document, DocumentPatch, DocumentStatus } from '@/api/documentsApi';
import { plainObject } from '@/format/looseValues';

const LINKS = ['legalEntityId', 'counterpartyId', 'projectId', 'taskId', 'operationId'] as const;

type Link = (typeof LINKS)[number];

export type DocumentFields = Record<'title' | 'type' | 'status' | 'content' | Link, string>;

export function toDocumentFields(document: Partial<Document>): DocumentFields {
  const payload = plainObject(document.payload);
  const link = (name: Link) => String(document[name] ?? payload?.[name] ?? '');
  return {
    title: document.title ?? '',
    type: document.type ?? 'contract',
    status: document.status ?? 'draft',
    content: typeof payload?.content === 'string' ? payload.content : '',
    legalEntityId: link('legalEntityId'),
    counterpartyId: link('counterpartyId'),
    projectId: link('projectId'),
    taskId: link('taskId'),
    operationId: link('operationId'),
  };
}

/** The user's changes over the stored document. The backend replaces `payload` as a whole. */
export function toDocumentPatch(stored: Document, changes: Partial<DocumentFields>): DocumentPatch {
  const fields = { ...toDocumentFields(stored), ...changes };
  const payload = { ...plainObject(stored.payload) };
  payload.content = changes.content ?? payload.content ?? '';
  const patch: DocumentPatch = {
    title: fields.title,
    type: fields.type,
    status: fields.status as DocumentStatus,
    payload,
  };
  for (const name of LINKS) {
    patch[name] = fields[name].trim() || null;
    // Readers fall back to the payload, so an old link left there would come back.
    if (payload[name] !== patch[name]) delete payload[name];
  }
  return patch;
}
