import { cellText, type ExportContent } from './content';
import { officeFile, xmlText } from './zip';

const run = (text: string, size: number, bold: boolean) =>
  `<w:r><w:rPr><w:rFonts w:ascii="Arial" w:hAnsi="Arial" w:cs="Arial"/>${bold ? '<w:b/>' : ''}<w:sz w:val="${size * 2}"/></w:rPr><w:t xml:space="preserve">${xmlText(text)}</w:t></w:r>`;

const paragraph = (text: string, size = 11, bold = false) =>
  `<w:p><w:pPr><w:spacing w:after="120"/></w:pPr>${run(text, size, bold)}</w:p>`;

const row = (cells: readonly string[], bold: boolean) =>
  `<w:tr>${cells.map((cell) => `<w:tc>${paragraph(cell, 9, bold)}</w:tc>`).join('')}</w:tr>`;

const BORDERS = ['top', 'left', 'bottom', 'right', 'insideH', 'insideV']
  .map((side) => `<w:${side} w:val="single" w:sz="4" w:color="BBBBBB"/>`)
  .join('');

export function docxOf({ title, blocks }: ExportContent): Buffer {
  const body = blocks.map((block) => {
    if ('heading' in block) return paragraph(block.heading, 14, true);
    if ('text' in block)
      return block.text
        .split('\n')
        .map((line) => paragraph(line))
        .join('');
    const rows = block.rows.map((cells) => row(cells.map(cellText), false));
    const grid = block.columns.map(() => '<w:gridCol/>').join('');
    return `<w:tbl><w:tblPr><w:tblW w:w="5000" w:type="pct"/><w:tblBorders>${BORDERS}</w:tblBorders></w:tblPr><w:tblGrid>${grid}</w:tblGrid>${row(block.columns, true)}${rows.join('')}</w:tbl>${paragraph('')}`;
  });
  return officeFile({
    path: 'word/document.xml',
    type: 'wordprocessingml.document.main',
    xml: `<w:document xmlns:w="http://schemas.openxmlformats.org/wordprocessingml/2006/main"><w:body>${paragraph(title, 18, true)}${body.join('')}<w:sectPr><w:pgSz w:w="11906" w:h="16838"/><w:pgMar w:top="1134" w:right="850" w:bottom="1134" w:left="1134" w:header="708" w:footer="708" w:gutter="0"/></w:sectPr></w:body></w:document>`,
  });
}
