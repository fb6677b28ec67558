import type { DocumentExportFormat } from '@/api/documents/files';
import { afterWrites } from '@/data/writes';
import { createSessionStore } from '@/session/sessionStore';
import { extractErrorMessage } from '@/toast';
import { textMimeFromFileName } from './fileKinds';
import {
  type BytesOptions,
  contentFromApiPath,
  contentFromBytes,
  contentFromDocumentExport,
  contentFromLocalFile,
  contentFromRemoteUrl,
  type DownloadOptions,
  type FilePreviewContent,
} from './filePreviewContent';

/** Without content or an error the file is still loading. */
type Preview = { content?: FilePreviewContent; error?: string };

/** The one preview on screen. */
export const useCurrentPreview = createSessionStore<{ preview: Preview | null }>(() => ({
  preview: null,
}));

/** Shows the modal at once; a result that arrives after it was closed or replaced is dropped. */
async function open(failure: string, load: () => Promise<FilePreviewContent>): Promise<void> {
  const loading: Preview = {};
  const show = (preview: Preview) => {
    if (useCurrentPreview.getState().preview === loading) useCurrentPreview.setState({ preview });
  };
  useCurrentPreview.setState({ preview: loading });
  try {
    show({ content: await load() });
  } catch (error) {
    show({ error: extractErrorMessage(error, failure) });
  }
}

/** Each of the openers ends with a file or a message in the preview and never throws. */
export const filePreview = {
  openFromArrayBuffer: (bytes: ArrayBuffer, options: BytesOptions) =>
    open('Не удалось подготовить предпросмотр', () => contentFromBytes(bytes, options)),

  /** A URL that is still being fetched is passed as a promise, so that the user sees it load. */
  openFromRemoteUrl: (url: string | Promise<string>, options: DownloadOptions = {}) =>
    open('Не удалось загрузить файл', async () => contentFromRemoteUrl(await url, options)),

  openFromApiPath: (path: string, options: DownloadOptions = {}) =>
    open('Не удалось загрузить файл', () => contentFromApiPath(path, options)),

  openDocumentExport: (
    documentId: string,
    format: DocumentExportFormat,
    { title }: { title?: string | null } = {},
  ) =>
    open('Не удалось экспортировать документ', async () => {
      // The text that is still being saved or written anew belongs into the file.
      await afterWrites(['document', documentId]);
      return contentFromDocumentExport(documentId, format, title);
    }),

  openTextContent: (
    text: string,
    { fileName, title }: { fileName?: string; title?: string } = {},
  ) => {
    const name = fileName || 'preview.txt';
    return filePreview.openFromArrayBuffer(new TextEncoder().encode(text).buffer, {
      fileName: name,
      title: title ?? (fileName || 'Текст'),
      mimeType: textMimeFromFileName(name) ?? 'text/plain',
    });
  },

  openFromLocalFilePath: (location: string, options: DownloadOptions = {}) =>
    open('Не удалось открыть файл', () => contentFromLocalFile(location, options)),

  close: () => useCurrentPreview.setState({ preview: null }),
};
