import { type Cell, cellText, type Paper, rowsOf } from './paper';
import { officeFile, xmlText } from './zip';

const SHEET = 'http://schemas.openxmlformats.org/spreadsheetml/2006/main';
const RELATIONS = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships';

const cell = (value: Cell) =>
  typeof value === 'number'
    ? `<c><v>${value}</v></c>`
    : `<c t="inlineStr"><is><t xml:space="preserve">${xmlText(cellText(value))}</t></is></c>`;

export function xlsxOf(paper: Paper): Buffer {
  const rows = rowsOf(paper).map((cells) => `<row>${cells.map(cell).join('')}</row>`);
  // A sheet's name has at most 31 characters, and some of them are not allowed.
  const name = xmlText(
    paper.title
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
