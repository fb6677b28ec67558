import { filePreview } from '@/files/filePreview';

// The preview reports failures itself, and explains a file that came back unconverted.

export const exportPdf = (documentId: string, title?: string | null) =>
  filePreview.openDocumentExport(documentId, 'pdf', { title: title ?? '' });

export const exportWord = (documentId: string, title?: string | null) =>
  filePreview.openDocumentExport(documentId, 'docx', { title: title ?? '' });
