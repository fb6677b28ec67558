import { filePreview } from '@/files/filePreview';

type Titled = { id: string; title?: string | null };

// The preview reports failures itself, and explains a file that came back unconverted.

export const exportPdf = ({ id, title }: Titled) =>
  filePreview.openDocumentExport(id, 'pdf', { title: title ?? '' });

export const exportWord = ({ id, title }: Titled) =>
  filePreview.openDocumentExport(id, 'docx', { title: title ?? '' });
