import type { ImportColumnMapping, ImportParseOutcome } from '@/api/importApi';
import type { Template, Values } from './templates';

export type Row = { row: number; data: Record<string, string> };

/** Each column feeds the first field whose heading it matches. */
export const guessMappings = ({ fields }: Template, rows: Row[]): ImportColumnMapping[] =>
  Object.keys(rows[0]?.data ?? {}).map((sourceColumn, index) => {
    const match = Object.entries(fields).find(
      ([name, { heading }]) => name === sourceColumn || heading.test(sourceColumn),
    );
    return { id: String(index), sourceColumn, targetField: match?.[0] ?? null };
  });

/** The rows by target field, and what is wrong with them. */
export function readRows({ fields }: Template, mappings: ImportColumnMapping[], rows: Row[]) {
  const errors: ImportParseOutcome['errors'] = [];
  const items = rows.map(({ row }) => ({ row, values: {} as Values }));
  for (const [name, { isRequired, read }] of Object.entries(fields)) {
    const column = mappings.find(({ targetField }) => targetField === name)?.sourceColumn;
    if (column === undefined) {
      const message = `Нет колонки для поля ${name}.`;
      if (isRequired) errors.push({ row: 1, code: 'missing_column', message });
      continue;
    }
    items.forEach(({ row, values }, index) => {
      const cell = rows[index]?.data[column];
      try {
        if (cell) values[name] = read ? read(cell) : cell;
        else if (isRequired)
          errors.push({ row, column, code: 'required', message: 'Заполните поле.' });
      } catch (error) {
        errors.push({ row, column, code: 'invalid', message: (error as Error).message });
      }
    });
  }
  return { items, errors: errors.sort((a, b) => a.row - b.row) };
}
