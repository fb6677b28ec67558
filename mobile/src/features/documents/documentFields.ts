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

/** The backend replaces `payload` as a whole, so it keeps all that the form doesn't show. */
export function toDocumentPatch(
  { title, type, status, content, ...links }: DocumentFields,
  stored: Document,
): DocumentPatch {
  const payload = { ...plainObject(stored.payload) };
  if (content !== toDocumentFields(stored).content) payload.content = content;
  const patch: DocumentPatch = { title, type, status: status as DocumentStatus, payload };
  for (const name of Object.keys(links) as (keyof typeof links)[]) {
    patch[name] = links[name].trim() || null;
    // Readers fall back to the payload, so an old link left there would come back.
    if (payload[name] !== patch[name]) delete payload[name];
  }
  return patch;
}
