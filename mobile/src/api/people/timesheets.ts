/*
 * Reads a given employee's time marks and timesheet, and corrects the hours of a single day. Marks
 * are the raw check-ins and check-outs, the summary holds the days built up with totals, and a
 * correction is addressed by user and date.
 */
import { apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';
import { getList } from '../lists';

export type TimeLogEventType = 'check_in' | 'check_out';

export type TimeLog = {
  id: string;
  eventType: TimeLogEventType;
  at: string;
  /**
   * Coordinates may be numbers or strings, so convert them before doing any maths.
   */
  geoLat?: number | string | null;
  geoLon?: number | string | null;
  geoNeedsVerification?: boolean | null;
  source?: string | null;
};

/** `finalHours` are the hours that count, after a correction by hand. */
export type TimesheetDay = {
  date: string;
  status: string;
  calculatedHours?: number | null;
  approxWorkedHours?: number | null;
  finalHours?: number | null;
  isManual?: boolean | null;
  manualHours?: number | null;
  adjustmentComment?: string | null;
};

export type TimesheetSummary = {
  totals?: {
    workingDays?: number | null;
    daysWithLogs?: number | null;
    missingWorkingDays?: number | null;
    approxWorkedHours?: number | null;
    geoNeedsVerificationCount?: number | null;
  } | null;
  nextStepHint?: string | null;
  days?: TimesheetDay[] | null;
};

/** Both null take the correction back. */
export type TimesheetAdjustment = { manualHours: number | null; comment: string | null };

/**
 * Either bound may be left out: with just `to` set, the query is `?to=2026-05-31`.
 */
export const listTimeLogsForUser = (userId: string, from?: string, to?: string) =>
  getList<TimeLog>(withQuery(path`/people/time-logs/${userId}`, query({ from, to }, 'from', 'to')));

export const getTimesheetSummaryForUser = (userId: string, from?: string, to?: string) =>
  apiRequest<TimesheetSummary>(
    withQuery(path`/people/timesheet-summary/${userId}`, query({ from, to }, 'from', 'to')),
    'GET',
  );

/**
 * One call corrects one day, since the date is part of the URL. The id is escaped, so 'u/1'
 * becomes `u%2F1` and can't add a path segment.
 */
export const patchTimesheetAdjustment = (
  userId: string,
  date: string,
  adjustment: TimesheetAdjustment,
) => apiRequest(path`/people/timesheet-adjustments/${userId}/${date}`, 'PATCH', adjustment);
