import { apiRequest } from '@/lib/apiClient';
import { query, withQuery } from '@/lib/apiPath';
import type { PeriodType } from './moneyApi';

type Amount = number | string | null;
type MoneyResult = { income?: Amount; expense?: Amount; profit?: Amount };
type TopPartner = { name: string; amount?: Amount };

/** On plan, needs attention, behind. */
export type TrafficLevel = 'green' | 'yellow' | 'red';

export type DashboardWidgets = {
  money?: {
    period?: MoneyResult;
    day?: MoneyResult;
    traffic?: { income?: TrafficLevel; profit?: TrafficLevel };
    deviationPercent?: { income?: number | null; profit?: number | null };
  };
  peopleAndTasks?: {
    employees?: number;
    tasksActive?: number;
    tasksOverdue?: number;
    doneOnTimeShare?: number | null;
    topBest?: { name: string }[];
    topWorst?: { name: string }[];
  };
  executive?: {
    counterparties?: { clients?: number; suppliers?: number; partners?: number };
    clientsAndOrders?: {
      newClients?: number;
      returningClients?: number;
      ordersInProgress?: number;
      potentialRevenueInProgress?: Amount;
    };
    topClients?: TopPartner[];
    topSuppliers?: TopPartner[];
    expiringDocuments?: unknown[];
  };
};

export const getDashboard = (
  filter: { from?: string; to?: string; legalEntityId?: string; periodType?: PeriodType } = {},
) =>
  apiRequest<{ widgets?: DashboardWidgets }>(
    withQuery('/dashboard', query(filter, 'from', 'to', 'legalEntityId', 'periodType')),
    'GET',
  );
