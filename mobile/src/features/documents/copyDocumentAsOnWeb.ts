import type { Document, NewDocument } from '@/api/documentsApi';
import { plainObject } from '@/format/looseValues';
import { isEmployeeScopedDoc } from './documentRegistryScope';

export type CopySource = { id: string; title?: string | null };

/** Copies the stored document under the caller's title, which may be an unsaved one. */
export async function copyDocumentAsOnWeb<Created>(
  source: CopySource,
  fetchDocument: (id: string) => Promise<Document>,
  create: (document: NewDocument) => Promise<Created>,
) {
  const title = source.title?.trim() || 'Документ';
  const stored = await fetchDocument(source.id);
  const payload = plainObject(stored.payload) && { ...stored.payload };
  if (payload && isEmployeeScopedDoc(stored)) delete payload.employeeUserId;
  return create({
    type: stored.type ?? 'contract',
    title: title.includes('(копия)') ? title : `${title} (копия)`,
    templateId: stored.templateId ?? undefined,
    legalEntityId: stored.legalEntityId ?? undefined,
    counterpartyId: stored.counterpartyId ?? undefined,
    projectId: stored.projectId ?? undefined,
    payload,
  });
}
