/*
 * Reads two money reports: balances per account, and planned against actual results. Both are
 * plain GET requests whose filters become the query string, and amounts may come as numbers,
 * strings or null.
 */
import { apiRequest } from '@/lib/apiClient';
import { query, withQuery } from '@/lib/apiPath';
import type { MoneyAccountType } from './money/accounts';
import type { PeriodType } from './moneyPlanApi';

export type AccountBalanceRow = {
  accountId: string;
  name?: string | null;
  type: MoneyAccountType;
  balance?: number | string | null;
  income?: number | string | null;
  expense?: number | string | null;
};

/**
 * Shared by the fact, the plan and the deviations, so a field added here appears in all three.
 */
export type MoneyTotals = {
  income?: number | string | null;
  expense?: number | string | null;
  profit?: number | string | null;
};

export type PlanFactReport = {
  fact: MoneyTotals;
  /** Null when no plan covers the period. */
  plan: (MoneyTotals & { sourceDocumentId?: string | null }) | null;
  deviations?: MoneyTotals | null;
};

/**
 * Without a legal entity the parameter is left out and the report is not narrowed to one.
 */
export const accountBalances = (legalEntityId?: string) =>
  apiRequest<AccountBalanceRow[]>(
    withQuery('/money/reports/account-balances', query({ legalEntityId }, 'legalEntityId')),
    'GET',
  );

/**
 * Both ends of the range are required; the period type and legal entity are sent only when given.
 */
export const planFactReport = (range: {
  from: string;
  to: string;
  periodType?: PeriodType;
  legalEntityId?: string;
}) =>
  apiRequest<PlanFactReport>(
    withQuery(
      '/money/reports/plan-fact',
      query(range, 'from', 'to', 'periodType', 'legalEntityId'),
    ),
    'GET',
  );
