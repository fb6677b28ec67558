/** The longest text shown in a preview, in UTF-16 code units. */
export const TEXT_PREVIEW_MAX_CHARS = 1_500_000;

export type PreviewKind = 'pdf' | 'image' | 'text' | 'unsupported';

const MIME_TYPES = new Map([
  ['pdf', 'application/pdf'],
  ['png', 'image/png'],
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['gif', 'image/gif'],
  ['webp', 'image/webp'],
  ['bmp', 'image/bmp'],
  ['svg', 'image/svg+xml'],
  ['txt', 'text/plain'],
  ['csv', 'text/csv'],
  ['json', 'application/json'],
  ['xml', 'application/xml'],
  ['html', 'text/html'],
  ['htm', 'text/html'],
  ['docx', 'application/vnd.openxmlformats-officedocument.wordprocessingml.document'],
  ['xlsx', 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'],
]);

const TEXT_EXTENSIONS = new Set(
  'txt text csv tsv json xml md log env yml yaml html htm css js ts tsx jsx sql sh'.split(' '),
);

/** Lower-cased and without its dot; empty when the name has none. */
export function extensionFromFileName(name: string): string {
  const lastSegment = name.trim().split(/[\\/]/).at(-1) ?? '';
  const dot = lastSegment.lastIndexOf('.');
  return dot < 0 ? '' : lastSegment.slice(dot + 1).toLowerCase();
}

export const mimeFromFileName = (name: string): string | undefined =>
  MIME_TYPES.get(extensionFromFileName(name));

const WRITTEN_TEXT_EXTENSIONS = new Set(['txt', 'csv', 'json', 'html', 'htm']);

/** The type of a text that the app itself writes under this name. */
export const textMimeFromFileName = (name: string) =>
  WRITTEN_TEXT_EXTENSIONS.has(extensionFromFileName(name)) ? mimeFromFileName(name) : undefined;

/** How a file can be shown. An image counts as one by its type alone. */
export function classifyPreviewKind(
  mimeType: string | null | undefined,
  fileName: string,
): PreviewKind {
  const type = (mimeType ?? '').split(';', 1)[0]?.trim().toLowerCase() ?? '';
  const extension = extensionFromFileName(fileName);
  if (type === 'application/pdf' || extension === 'pdf') return 'pdf';
  if (type.startsWith('image/')) return 'image';
  const isText =
    type.startsWith('text/') ||
    type === 'application/json' ||
    type === 'application/xml' ||
    TEXT_EXTENSIONS.has(extension);
  return isText ? 'text' : 'unsupported';
}

export const cutPreviewText = (text: string, maxChars = TEXT_PREVIEW_MAX_CHARS) =>
  text.length <= maxChars
    ? text
    : `${text.slice(0, maxChars)}\n\n… обрезано (${text.length} символов)`;

/** The text of a file, cut to the longest that is shown; empty when it can't be decoded. */
export function decodeUtf8Text(bytes: ArrayBuffer, maxChars = TEXT_PREVIEW_MAX_CHARS): string {
  try {
    return cutPreviewText(new TextDecoder('utf-8').decode(bytes), maxChars);
  } catch {
    return '';
  }
}

/** The URL under which an image view finds a file. */
export function toDisplayFileUri(location: string): string {
  const trimmed = location.trim();
  // Picked files and those of a browser have URLs with a scheme of their own.
  if (/^(file|content|blob|data):/i.test(trimmed)) return trimmed;
  return trimmed.startsWith('/') ? `file://${trimmed}` : `file:///${trimmed}`;
}
