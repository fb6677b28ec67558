import { saveUtf8TextAndShare } from '@/files/fileShare';
import { printHtml } from '@/platform/printing';
import { periodText, type TimesheetMatrix, tableOf } from './timesheetMatrix';

type PrintArguments = TimesheetMatrix & {
  timesheetRangeFrom: string | undefined;
  timesheetRangeTo: string | undefined;
  fileNameBase: string;
};

const escapeHtml = (text: string) =>
  text.replace(/&/g, '&amp;').replace(/</g, '&lt;').replace(/>/g, '&gt;').replace(/"/g, '&quot;');

const ROUNDING_LABELS = { none: 'нет', '0.5': '0,5 ч', '1': '1 ч' };

const STYLE = `
@page { size: landscape; }
body { font-family: Arial, sans-serif; font-size: 12px; margin: 12px; }
p { font-size: 11px; color: #444; }
table { width: 100%; border-collapse: collapse; }
th, td { border: 1px solid #ccc; padding: 4px; font-size: 11px; }
th { background: #f2f2f2; }
td + td { text-align: center; }`;

const rowHtml = (tag: string, cells: string[]) =>
  `<tr>${cells.map((cell) => `<${tag}>${escapeHtml(cell)}</${tag}>`).join('')}</tr>`;

export function buildTimesheetPrintHtml(args: PrintArguments): string {
  const [header = [], ...rows] = tableOf(args);
  const period = periodText({ from: args.timesheetRangeFrom, to: args.timesheetRangeTo });
  const legend =
    args.timesheetCellMode === 'dots'
      ? 'Точки'
      : `Часы (округление: ${ROUNDING_LABELS[args.timesheetRounding]})`;
  return `<!doctype html>
<html lang="ru"><head><meta charset="utf-8"><title>Табель</title><style>${STYLE}</style></head><body>
<h3>Табель: ${escapeHtml(period)}</h3>
<p>${legend}. Итоговые часы по дням (расчёт по отметкам или ручная правка).</p>
<table><thead>${rowHtml('th', header)}</thead><tbody>${rows.map((cells) => rowHtml('td', cells)).join('')}</tbody></table>
</body></html>`;
}

/** Where the system can't print, the document is shared as a file. */
export async function printTimesheet(args: PrintArguments): Promise<void> {
  const html = buildTimesheetPrintHtml(args);
  try {
    await printHtml(html, 'landscape');
  } catch {
    const name = args.fileNameBase.replace(/[^\w.-]+/g, '_') || 'timesheet';
    await saveUtf8TextAndShare(html, `${name}.html`, 'Печать табеля');
  }
}
