import { apiRequest } from '@/lib/apiClient';
import { query, withQuery } from '@/lib/apiPath';

export type PeriodType = 'day' | 'week' | 'month' | 'year';

export type MoneyPlanKey = {
  periodType: PeriodType;
  /** The first day of the period. */
  periodStart: string;
  /** Absent for the company as a whole. */
  legalEntityId?: string | null;
};

export type MoneyPlan = MoneyPlanKey & {
  plannedIncome: number | string;
  plannedExpense: number | string;
  plannedProfit: number | string;
  /** The business plan from which the figures were taken. */
  sourceDocumentId?: string | null;
  sourceDocumentTitle?: string | null;
};

type NewMoneyPlan = {
  periodType: PeriodType;
  periodStart: string;
  legalEntityId?: string;
  plannedIncome: number;
  plannedExpense: number;
  plannedProfit: number;
  sourceDocumentId: string | null;
};

const planPath = (key: MoneyPlanKey) =>
  withQuery('/money/plans', query(key, 'periodType', 'periodStart', 'legalEntityId'));

/** Null when the period has no plan. */
export const getPlan = (key: MoneyPlanKey) => apiRequest<MoneyPlan | null>(planPath(key), 'GET');

/** Replaces the plan of the same period and legal entity. */
export const upsertPlanWithSource = (plan: NewMoneyPlan) =>
  apiRequest('/money/plans', 'POST', plan);

export const deletePlan = (key: MoneyPlanKey) => apiRequest(planPath(key), 'DELETE');
