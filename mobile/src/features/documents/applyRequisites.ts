import { applyDocumentRequisites, type RequisitesSource } from '@/api/documentsApi';
import { outlastConnection } from '@/data/outlastConnection';
import { readDocumentText } from './readDocumentText';

/** Tells by which means the requisites were put into the text; an AI may take a while over it. */
export async function applyRequisites(documentId: string, source: RequisitesSource) {
  const result = await outlastConnection(
    () => applyDocumentRequisites(documentId, source),
    () => readDocumentText(documentId),
  );
  return (typeof result === 'object' && result?.pipeline) || {};
}
