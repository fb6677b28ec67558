import type { PayrollEntry, PayrollRegisterRequest } from '@/api/peopleApi';
import { bulleted } from '@/format/bulleted';

type PayrollSums = { accrued: number; bonus: number; fine: number; paid: number };

const sum = <Item>(items: Item[], amountOf: (item: Item) => unknown) =>
  items.reduce((total, item) => total + (Number(amountOf(item)) || 0), 0);

/** A bonus counts by what was accrued, a fine by what was withheld from the payment. */
export const sumsOfEntries = (entries: PayrollEntry[]): PayrollSums => ({
  accrued: sum(entries, (entry) => entry.accruedAmount),
  bonus: sum(entries, (entry) => entry.type === 'bonus' && entry.accruedAmount),
  fine: sum(entries, (entry) => entry.type === 'fine' && entry.paidAmount),
  paid: sum(entries, (entry) => entry.paidAmount),
});

export const totalOfRows = (rows: PayrollSums[]): PayrollSums => ({
  accrued: sum(rows, (row) => row.accrued),
  bonus: sum(rows, (row) => row.bonus),
  fine: sum(rows, (row) => row.fine),
  paid: sum(rows, (row) => row.paid),
});

export const sumsLine = ({ accrued, bonus, fine, paid }: PayrollSums) =>
  bulleted(
    `Начисления: ${accrued.toFixed(2)}`,
    `Премии: ${bonus.toFixed(2)}`,
    `Штрафы: ${fine.toFixed(2)}`,
    `Выплата: ${paid.toFixed(2)}`,
  );

export type PayrollFormat = PayrollRegisterRequest['format'];

export const PAYROLL_MIME_TYPES: Record<PayrollFormat, string> = {
  csv: 'text/csv',
  pdf: 'application/pdf',
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  xlsx: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
};
