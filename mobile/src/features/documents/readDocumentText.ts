import { getDocument } from '@/api/documentsApi';
import { toDocumentFields } from './documentFields';

/** Tells the end of a job that rewrites the text, while a colleague may change the other fields. */
export const readDocumentText = async (id: string) =>
  toDocumentFields(await getDocument(id)).content;
