import type { ImportParseOutcome } from '@/api/importApi';
import { CardPart } from '@/components/layout/CardPart';
import { DataTable, type TableColumn } from '@/components/lists/DataTable';

type Row = ImportParseOutcome['rows'][number];

const cellText = (value: unknown) =>
  typeof value === 'object' && value ? JSON.stringify(value) : String(value ?? '');

export function ParseRowsTable({ rows }: { rows: readonly Row[] }) {
  if (rows.length === 0) return null;
  const columns: TableColumn<Row>[] = [
    { title: '#', width: 56, align: 'right', cell: ({ row }) => row },
    ...Object.keys(rows[0]?.data ?? {}).map((title) => ({
      title,
      width: 150,
      lines: 4,
      cell: ({ data }: Row) => cellText(data?.[title]),
    })),
  ];
  return (
    <CardPart title="Строки (после parse)">
      <DataTable columns={columns} rows={rows} keyExtractor={(_, index) => String(index)} />
    </CardPart>
  );
}
