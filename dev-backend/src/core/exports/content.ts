export type Cell = string | number | null | undefined;

export type Block =
  | { heading: string }
  | { text: string }
  | { columns: readonly string[]; rows: readonly (readonly Cell[])[] };

/** The content of an export, whatever its format: reports, orders, proposals, documents. */
export type ExportContent = { title: string; blocks: readonly Block[] };

export const cellText = (cell: Cell) => {
  if (typeof cell === 'number') return cell.toLocaleString('ru-RU', { useGrouping: false });
  return cell ?? '';
};

/** The content as one sheet, for the formats that know only rows. */
export const rowsOf = ({ title, blocks }: ExportContent): Cell[][] => {
  const tables = blocks.filter((block) => 'columns' in block);
  const only = tables.length === 1 && blocks.length === 1 ? tables[0] : undefined;
  if (only) return [[...only.columns], ...only.rows.map((row) => [...row])];
  return [
    [title],
    ...blocks.flatMap((block): Cell[][] => {
      if ('heading' in block) return [[], [block.heading]];
      if ('text' in block) return block.text.split('\n').map((line) => [line]);
      return [[...block.columns], ...block.rows.map((row) => [...row])];
    }),
  ];
};
