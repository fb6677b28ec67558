import {
  type DocumentExportFormat,
  describeDocumentExportFallbackReason,
  fetchDocumentExportFile,
} from '@/api/documents/files';
import { apiGetBlobWithMeta } from '@/lib/apiClient';
import { parseFilenameFromContentDisposition } from '@/lib/contentDisposition';
import { sendHttp } from '@/lib/http';
import { fileSize, readFileText } from '@/platform/localFiles';
import {
  classifyPreviewKind,
  cutPreviewText,
  decodeUtf8Text,
  mimeFromFileName,
  type PreviewKind,
} from './fileKinds';
import { saveArrayBufferToCacheFile } from './fileShare';

/** A file on the device and how to show it. */
export type FilePreviewContent = {
  title: string;
  shareFileName: string;
  shareFilePath: string;
  /** The web URL that the file came from. */
  publicUrl?: string;
  kind: PreviewKind;
  textContent?: string;
  /** Shown above the file. */
  fallbackHint?: string;
};

export type BytesOptions = {
  fileName: string | null;
  title?: string;
  mimeType?: string | null;
  publicUrl?: string;
};

type Shape = Pick<FilePreviewContent, 'kind' | 'textContent'>;

/** A text without anything to read is passed on, not shown. */
const textShape = (text: string): Shape =>
  text.trim() === '' ? { kind: 'unsupported' } : { kind: 'text', textContent: text };

function shapeOf(bytes: ArrayBuffer, name: string, mimeType: string | null | undefined): Shape {
  const kind = classifyPreviewKind(mimeType || mimeFromFileName(name), name);
  return kind === 'text' ? textShape(decodeUtf8Text(bytes)) : { kind };
}

/** Every file is stored first, whatever its kind: so it can always be shared. */
export async function contentFromBytes(
  bytes: ArrayBuffer,
  { fileName, title, mimeType, publicUrl }: BytesOptions,
): Promise<FilePreviewContent> {
  const name = fileName ? fileName.trim() || 'file.bin' : 'file';
  return {
    title: title ?? name,
    shareFileName: name,
    shareFilePath: await saveArrayBufferToCacheFile(bytes, name),
    publicUrl,
    ...shapeOf(bytes, name, mimeType),
  };
}

export type DownloadOptions = { fileNameHint?: string; title?: string };

function fileNameInUrl(url: string): string | undefined {
  const lastSegment = new URL(url).pathname.split('/').at(-1);
  return lastSegment?.includes('.') ? lastSegment : undefined;
}

/** The URL may be anyone's, so the session's token never goes there. */
export async function contentFromRemoteUrl(
  url: string,
  { fileNameHint, title }: DownloadOptions,
): Promise<FilePreviewContent> {
  const response = await sendHttp(url, { responseType: 'arraybuffer' });
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  return contentFromBytes(response.arrayBuffer(), {
    fileName:
      parseFilenameFromContentDisposition(response.headers.get('Content-Disposition')) ||
      fileNameHint ||
      fileNameInUrl(url) ||
      'download.bin',
    title,
    mimeType: response.headers.get('Content-Type'),
    publicUrl: url,
  });
}

export async function contentFromApiPath(
  path: string,
  { fileNameHint, title }: DownloadOptions,
): Promise<FilePreviewContent> {
  const { arrayBuffer, filename, contentType } = await apiGetBlobWithMeta(path);
  const name = filename || fileNameHint || path.split('/').at(-1) || '';
  return contentFromBytes(arrayBuffer, {
    fileName: name.trim() || null,
    title,
    mimeType: contentType,
  });
}

const SHOWN_AS_PDF = 'Показан PDF-вариант документа (удобнее для просмотра на телефоне).';

/** A Word file can't be shown here; where the server has the document as a PDF, that is shown. */
export async function contentFromDocumentExport(
  documentId: string,
  format: DocumentExportFormat,
  title?: string | null,
): Promise<FilePreviewContent> {
  const fetchAs = async (wanted: DocumentExportFormat) => {
    const file = await fetchDocumentExportFile(documentId, wanted);
    const isOriginal = file.fallbackMode === 'original-file';
    return {
      ...file,
      name: file.filename?.trim() || `document-${documentId}.${wanted}`,
      isOriginal,
      hint: isOriginal ? describeDocumentExportFallbackReason(file.fallbackReason) : undefined,
    };
  };

  const file = await fetchAs(format);
  const shownTitle = title?.trim() || file.name;
  const shape = shapeOf(file.arrayBuffer, file.name, file.contentType);
  if (format === 'docx' && shape.kind === 'unsupported') {
    const pdf = await fetchAs('pdf');
    const isPdf = classifyPreviewKind(pdf.contentType || 'application/pdf', pdf.name) === 'pdf';
    if (isPdf && !pdf.isOriginal) {
      return {
        title: shownTitle,
        shareFileName: pdf.name,
        shareFilePath: await saveArrayBufferToCacheFile(pdf.arrayBuffer, pdf.name),
        kind: 'pdf',
        fallbackHint: file.hint ? `${file.hint}\n\n${SHOWN_AS_PDF}` : SHOWN_AS_PDF,
      };
    }
  }
  return {
    title: shownTitle,
    shareFileName: file.name,
    shareFilePath: await saveArrayBufferToCacheFile(file.arrayBuffer, file.name),
    fallbackHint: file.hint,
    ...shape,
  };
}

function fileNameInLocation(location: string): string {
  const name = location.split(/[\\/]/).at(-1) ?? '';
  try {
    return decodeURIComponent(name);
  } catch {
    return name;
  }
}

export async function contentFromLocalFile(
  location: string,
  { fileNameHint, title }: DownloadOptions,
): Promise<FilePreviewContent> {
  if ((await fileSize(location)) === null) throw new Error('Файл не найден');
  const name = fileNameHint || fileNameInLocation(location);
  const kind = classifyPreviewKind(mimeFromFileName(name), name);
  const shape =
    kind === 'text'
      ? textShape(cutPreviewText(await readFileText(location).catch(() => '')))
      : { kind };
  return { title: title ?? name, shareFileName: name, shareFilePath: location, ...shape };
}
