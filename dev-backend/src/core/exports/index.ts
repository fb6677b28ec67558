import type { Context } from 'hono';
import { badRequest } from '../errors';
import { sendFile } from '../files';
import { cellText, type ExportContent, rowsOf } from './content';
import { docxOf } from './docx';
import { pdfOf } from './pdf';
import { xlsxOf } from './xlsx';

export type { Block, Cell, ExportContent } from './content';

// Spreadsheets run a text that begins like this as a formula, unless it is a plain number.
const harmless = (text: string) =>
  /^[=+\-@\t\r]/.test(text) && !/^-?[\d\s]+([.,]\d+)?$/.test(text) ? `'${text}` : text;

/** With semicolons and a byte order mark, as spreadsheets with Russian settings expect it. */
const csvOf = (content: ExportContent) =>
  Buffer.from(
    `\ufeff${rowsOf(content)
      .map((row) =>
        row.map((one) => `"${harmless(cellText(one)).replaceAll('"', '""')}"`).join(';'),
      )
      .join('\r\n')}`,
  );

const OFFICE = 'application/vnd.openxmlformats-officedocument';
const FORMATS = {
  pdf: { type: 'application/pdf', make: pdfOf },
  docx: { type: `${OFFICE}.wordprocessingml.document`, make: docxOf },
  xlsx: { type: `${OFFICE}.spreadsheetml.sheet`, make: xlsxOf },
  csv: { type: 'text/csv; charset=utf-8', make: csvOf },
};
type ExportFormat = keyof typeof FORMATS;

/** The content as a file of the requested format; `name` comes without its extension. */
export function exportFile(format: string | undefined, name: string, content: ExportContent) {
  if (!format || !Object.hasOwn(FORMATS, format)) {
    throw badRequest('Такой формат файла не поддерживается.');
  }
  const { type, make } = FORMATS[format as ExportFormat];
  return { name: `${name}.${format}`, type, bytes: make(content) };
}

export const sendExport = (
  c: Context,
  format: string | undefined,
  name: string,
  content: ExportContent,
) => sendFile(c, exportFile(format, name, content));
