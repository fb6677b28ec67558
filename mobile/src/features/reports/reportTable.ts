import type { ReportRow, ReportType } from '@/api/reportsApi';

const LABELS: Record<ReportType, string> = {
  finance: 'Финансы',
  employees: 'Сотрудники',
  tasks: 'Задачи',
  deals: 'Сделки',
  crm_funnel: 'CRM Funnel',
};

export const REPORT_TYPES = Object.keys(LABELS) as ReportType[];
export const REPORT_TYPE_OPTIONS = REPORT_TYPES.map((id) => ({ id, label: LABELS[id] }));

export const reportTypeLabel = (code: string) =>
  REPORT_TYPE_OPTIONS.find(({ id }) => id === code)?.label ?? '';

/** Null for a response that is no list. */
export const reportRows = (response: ReportRow[] | undefined) =>
  Array.isArray(response) ? response.filter((row) => row && typeof row === 'object') : null;

/** Every field of every row, in the order in which they first appear. */
export const reportColumns = (rows: readonly ReportRow[]) => [
  ...new Set(rows.flatMap((row) => Object.keys(row))),
];

export const cellText = (value: ReportRow[string]) => String(value ?? '—');

export function reportSummary(type: ReportType, rows: readonly ReportRow[] | null) {
  if (!rows) return '—';
  const sum = (field: string) => rows.reduce((total, row) => total + Number(row[field] ?? 0), 0);
  const count = (field: string) => (Number.isFinite(sum(field)) ? sum(field) : '—');
  // Rounded first: what is left of a sum of fractions would show as -0.00.
  const amount = (value: number) =>
    Number.isFinite(value) ? (Math.round(value * 100) / 100).toFixed(2) : '—';
  switch (type) {
    case 'finance': {
      const [income, expense] = [sum('income_total'), sum('expense_total')];
      return `Доход ${amount(income)} / Расход ${amount(expense)} / Профит ${amount(income - expense)}`;
    }
    case 'deals':
      return `Сделок ${count('deals_count')} / Сумма ${amount(sum('amount_total'))}`;
    case 'tasks':
      return `Всего задач: ${count('total')}`;
    case 'crm_funnel':
      return `Контактов в воронке: ${count('contacts_count')}`;
    case 'employees':
      return `Строк: ${rows.length}`;
  }
}
