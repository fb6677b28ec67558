import type { MoneyPlan } from '@/api/moneyPlanApi';
import { formatMoneyInput, parseMoneyInput } from '@/format/moneyInput';

type PlanFields = ReturnType<typeof toPlanFields>;

export const LOADING_PLAN_FIELDS: PlanFields = {
  income: '',
  expense: '',
  profit: '',
  sourceDocumentId: '',
};

const DRAFT: Partial<MoneyPlan> = {
  plannedIncome: 500_000,
  plannedExpense: 300_000,
  plannedProfit: 200_000,
};

const toInput = (amount: number | string | undefined) => formatMoneyInput(String(amount ?? 0));

/** A period without a plan starts from a draft. */
export function toPlanFields(plan: MoneyPlan | null) {
  const { plannedIncome, plannedExpense, plannedProfit, sourceDocumentId } = plan ?? DRAFT;
  return {
    income: toInput(plannedIncome),
    expense: toInput(plannedExpense),
    profit: toInput(plannedProfit),
    sourceDocumentId: sourceDocumentId ?? '',
  };
}

export function readAmounts({ income, expense, profit }: PlanFields) {
  const amounts = {
    plannedIncome: parseMoneyInput(income),
    plannedExpense: parseMoneyInput(expense),
    plannedProfit: parseMoneyInput(profit),
  };
  if (!Object.values(amounts).every(Number.isFinite))
    throw new Error('Введите корректные суммы плана');
  return amounts;
}
