import { apiGetBlobWithMeta, apiPostForm, apiRequest, type BlobWithMeta } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';
import { formOfFiles, type PickedFile } from '@/lib/multipart';

export type DocumentExportFormat = 'pdf' | 'docx';

export type DocumentExportFile = {
  arrayBuffer: ArrayBuffer;
  filename: string | null;
  contentType: string | null;
  /** Set when the server could not convert the document and sent its stored file. */
  fallbackMode?: 'original-file';
  fallbackReason: string | null;
};

/**
 * Also used for template samples. The mark is compared without regard to case or outer spaces, and
 * any value but "original-file" leaves `fallbackMode` off the object. The reason is read
 * independently of the mark; a blank one becomes null.
 */
export function toDocumentExportFile(response: BlobWithMeta): DocumentExportFile {
  const { arrayBuffer, filename, contentType, headers } = response;
  const fallback = headers.get('x-export-fallback')?.trim().toLowerCase();
  return {
    arrayBuffer,
    filename,
    contentType,
    ...(fallback === 'original-file' ? { fallbackMode: fallback } : {}),
    fallbackReason: headers.get('x-export-fallback-reason')?.trim() || null,
  };
}

/**
 * Codes must match exactly. An unknown code is put into the sentence itself, so a new server code
 * still yields a message: "busy" gives "Конвертация недоступна (busy)…".
 */
export function describeDocumentExportFallbackReason(reason: string | null): string {
  switch (reason) {
    case null:
    case '':
      return 'Исходный файл будет скачан без конвертации.';
    case 'converter_unavailable':
      return 'PDF-конвертация недоступна на сервере: office-конвертер не настроен.';
    case 'conversion_timeout':
      return 'PDF-конвертация не успела завершиться вовремя. Исходный файл будет скачан без конвертации.';
    case 'conversion_failed':
      return 'Не удалось конвертировать вложение в нужный формат. Исходный файл будет скачан без конвертации.';
    default:
      return `Конвертация недоступна (${reason}). Исходный файл будет скачан без конвертации.`;
  }
}

export const fetchDocumentExportFile = async (documentId: string, format: DocumentExportFormat) =>
  toDocumentExportFile(
    await apiGetBlobWithMeta(
      withQuery(path`/documents/${documentId}/export`, query({ format }, 'format')),
    ),
  );

/** Some responses are the bare URL. */
export const documentDownloadUrl = (documentId: string) =>
  apiRequest<{ url: string } | string>(path`/documents/${documentId}/download-url`, 'GET');

/**
 * The form field is `file` here and `files` in the plural call, where it repeats for each file in
 * the given order.
 */
export const attachFile = (documentId: string, file: PickedFile) =>
  apiPostForm(path`/documents/${documentId}/file`, formOfFiles('file', file));

export const attachFiles = (documentId: string, files: PickedFile[]) =>
  apiPostForm(path`/documents/${documentId}/files`, formOfFiles('files', ...files));
