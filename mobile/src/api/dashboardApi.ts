/*
 * Loads the dashboard's widgets in one GET, narrowed by dates, legal entity and period type. The
 * reply is typed so that whole widgets, their sections and single figures may be absent.
 */
import { apiRequest } from '@/lib/apiClient';
import { query, withQuery } from '@/lib/apiPath';
import type { PeriodType } from './moneyApi';

/**
 * Amounts may come as text, so convert them before doing arithmetic; `+` on two strings would join
 * them.
 */
type Amount = number | string | null;
type MoneyResult = { income?: Amount | null; expense?: Amount | null; profit?: Amount | null };
type TopPartner = { name: string; amount?: Amount | null };

/** On plan, needs attention, behind. */
export type TrafficLevel = 'green' | 'yellow' | 'red';

/**
 * Groups and figures can be missing or null, so read them with a guard at each level, as in
 * `widgets?.money?.period?.income`. Show an absent figure as unknown rather than as zero.
 */
export type DashboardWidgets = {
  money?: {
    period?: MoneyResult | null;
    day?: MoneyResult | null;
    traffic?: { income?: TrafficLevel | null; profit?: TrafficLevel | null } | null;
    deviationPercent?: { income?: number | null; profit?: number | null } | null;
  } | null;
  peopleAndTasks?: {
    employees?: number | null;
    tasksActive?: number | null;
    tasksOverdue?: number | null;
    doneOnTimeShare?: number | null;
    topBest?: { name: string }[] | null;
    topWorst?: { name: string }[] | null;
  } | null;
  executive?: {
    counterparties?: {
      clients?: number | null;
      suppliers?: number | null;
      partners?: number | null;
    } | null;
    clientsAndOrders?: {
      newClients?: number | null;
      returningClients?: number | null;
      ordersInProgress?: number | null;
      potentialRevenueInProgress?: Amount | null;
    } | null;
    topClients?: TopPartner[] | null;
    topSuppliers?: TopPartner[] | null;
    expiringDocuments?: unknown[] | null;
  } | null;
};

/**
 * Without a filter the path is sent bare, and the choice of period is left to the backend.
 */
export const getDashboard = (
  filter: { from?: string; to?: string; legalEntityId?: string; periodType?: PeriodType } = {},
) =>
  apiRequest<{ widgets?: DashboardWidgets | null }>(
    withQuery('/dashboard', query(filter, 'from', 'to', 'legalEntityId', 'periodType')),
    'GET',
  );
