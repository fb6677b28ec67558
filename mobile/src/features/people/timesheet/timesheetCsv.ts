import { type TimesheetMatrix, tableOf } from './timesheetMatrix';

// Members choose their own names, and a spreadsheet runs a cell that begins like a formula.
const csvCell = (text: string) => `"${text.replace(/^[=+\-@]/, "'$&").replace(/"/g, '""')}"`;

export const timesheetCsv = (matrix: TimesheetMatrix) =>
  `\uFEFF${tableOf(matrix)
    .map((cells) => cells.map(csvCell).join(';'))
    .join('\n')}`;
