import type { MoneyOperation } from '@/api/money/operations';
import type { Project } from '@/api/projectsApi';
import type { Task } from '@/api/tasksApi';
import type { MoneyValue } from '@/format/formatMoneyNumber';

export const isPresent = <Value>(value: Value | null | undefined): value is Value =>
  value !== null && value !== undefined;

/** An absent or unreadable amount counts as 0. */
export const amountOf = (value: MoneyValue) => (Number.isFinite(Number(value)) ? Number(value) : 0);

export const paidPercent = (paid: number, total: number) =>
  total > 0 ? Math.min(100, Math.max(0, (paid * 100) / total)) : 0;

/** Expenses don't lower what the client has paid. */
export const paidIncome = (operations: readonly Pick<MoneyOperation, 'type' | 'amount'>[]) =>
  operations.reduce(
    (sum, { type, amount }) => (type === 'income' ? sum + amountOf(amount) : sum),
    0,
  );

/** Null for a project without a sum. */
export const remainingAmount = (total: MoneyValue, paid: number) =>
  amountOf(total) > 0 ? Math.max(0, amountOf(total) - paid) : null;

export const countDoneEarly = (tasks: readonly Task[]) =>
  tasks.filter(
    ({ status, updatedAt, deadlineAt }) =>
      status === 'done' && Date.parse(updatedAt) <= Date.parse(deadlineAt ?? ''),
  ).length;

export function totalsOf(projects: readonly Project[]) {
  const sum = (field: 'totalAmount' | 'paidAmount' | 'remainingAmount') =>
    projects.reduce((total, project) => total + amountOf(project[field]), 0);
  return { total: sum('totalAmount'), paid: sum('paidAmount'), remaining: sum('remainingAmount') };
}
