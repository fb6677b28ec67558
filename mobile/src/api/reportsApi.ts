import { apiGetBlob, apiRequest } from '@/lib/apiClient';
import { query, withQuery } from '@/lib/apiPath';

export type ReportType = 'finance' | 'employees' | 'tasks' | 'deals' | 'crm_funnel';

/** The fields differ from report to report, and may from row to row. */
export type ReportRow = Record<string, string | number | boolean | null | undefined>;

export type ReportSchedule = {
  id: string;
  reportType: ReportType;
  /** Six fields, seconds first; the day of the week runs from 0, Sunday, to 6. */
  cron: string;
  recipientsJson: string[];
  lastSentAt?: string | null;
  lastError?: string | null;
};

const reportPath = (type: ReportType) => `/reports/${type === 'crm_funnel' ? 'crm-funnel' : type}`;

export const fetchReport = (type: ReportType, from?: string, to?: string) =>
  apiRequest<ReportRow[]>(withQuery(reportPath(type), query({ from, to }, 'from', 'to')), 'GET');

export const downloadReport = (
  type: ReportType,
  extension: 'pdf' | 'xlsx',
  from?: string,
  to?: string,
) => apiGetBlob(withQuery(`${reportPath(type)}.${extension}`, query({ from, to }, 'from', 'to')));

export const listReportSchedules = () => apiRequest<ReportSchedule[]>('/reports/schedules', 'GET');

export const upsertReportSchedule = (schedule: {
  reportType: ReportType;
  cron: string;
  recipients: string[];
}) => apiRequest('/reports/schedules', 'POST', schedule);
