import { type Cell, cellText, type ExportContent, rowsOf } from './content';
import { officeFile, xmlText } from './zip';

const SHEET = 'http://schemas.openxmlformats.org/spreadsheetml/2006/main';
const RELATIONS = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships';

/** 0 is "A", 26 is "AA". */
const columnName = (index: number): string =>
  (index < 26 ? '' : columnName(Math.floor(index / 26) - 1)) +
  String.fromCharCode(65 + (index % 26));

// Many readers throw on a cell without its reference ("B7").
const cell = (value: Cell, reference: string) =>
  typeof value === 'number' && Number.isFinite(value)
    ? `<c r="${reference}"><v>${value}</v></c>`
    : `<c r="${reference}" t="inlineStr"><is><t xml:space="preserve">${xmlText(cellText(value))}</t></is></c>`;

export function xlsxOf(content: ExportContent): Buffer {
  const rows = rowsOf(content).map((values, index) => {
    const row = index + 1;
    const cells = values.map((value, column) => cell(value, `${columnName(column)}${row}`));
    return `<row r="${row}">${cells.join('')}</row>`;
  });
  // A sheet's name has at most 31 characters, and some of them are not allowed.
  const name = xmlText(
    content.title
      .replace(/[\\/?*[\]:']/g, ' ')
      .slice(0, 31)
      .trim() || 'Лист 1',
  );
  return officeFile(
    {
      path: 'xl/workbook.xml',
      type: 'spreadsheetml.sheet.main',
      xml: `<workbook xmlns="${SHEET}" xmlns:r="${RELATIONS}"><sheets><sheet name="${name}" sheetId="1" r:id="rId1"/></sheets></workbook>`,
    },
    [
      {
        path: 'xl/worksheets/sheet1.xml',
        type: 'spreadsheetml.worksheet',
        relation: 'worksheet',
        xml: `<worksheet xmlns="${SHEET}"><sheetFormatPr defaultColWidth="18" defaultRowHeight="15"/><sheetData>${rows.join('')}</sheetData></worksheet>`,
      },
    ],
  );
}
