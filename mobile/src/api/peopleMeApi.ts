/*
 * Covers what a signed-in user does for themselves: name, appeals, time marks, documents, targets,
 * pay and evaluation. Most URLs start with `/people/me` and carry no user id, unlike their
 * counterparts for a given employee. The shared types come from `peopleApi` as type imports, which
 * vanish at run time, but `listEmployeeTargets` is passed on as a real value, so that module is
 * still loaded.
 */
import { apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';
import { getList } from './lists';
import type {
  AddresseeRole,
  Appeal,
  AppealStatus,
  AppealType,
  EmployeeProfile,
  EvaluationSummary,
  InstructionCompliance,
  PayrollEntry,
  TargetMetric,
  TimeLog,
  TimeLogEventType,
  TimesheetSummary,
} from './peopleApi';

export { listEmployeeTargets } from './peopleApi';

export type DocumentAcknowledgement = {
  id: string;
  documentVersion?: number | string | null;
  acknowledgedAt: string;
};

export type TargetFact = {
  id?: string | null;
  metric: TargetMetric;
  /**
   * Null is allowed when writing too, because `createMyTargetFact` picks this field as it is.
   */
  value: number | null;
  at: string;
};

export type PayrollSummary = {
  totals?: {
    /**
     * The sums may be strings, so convert them before comparing or adding.
     */
    accrued?: number | string | null;
    paid?: number | string | null;
    delta?: number | string | null;
  } | null;
  latestEntries?: PayrollEntry[] | null;
};

/**
 * The type allows coordinates to be left out whatever the `source`, so the caller has to pick the
 * value that fits the mark.
 */
type NewTimeLog = {
  eventType: TimeLogEventType;
  geoLat?: number | string;
  geoLon?: number | string;
  source: 'mobile_expo_geolocation' | 'mobile_no_geolocation';
};

/** Not everyone has an HR card. */
export const myEmployeeProfile = () =>
  apiRequest<EmployeeProfile | null>('/people/me/employee-profile', 'GET');

export const patchMyName = (name: string) => apiRequest('/people/me/name', 'PATCH', { name });

export const getMyInstructionCompliance = () =>
  apiRequest<InstructionCompliance>('/people/me/instruction-compliance', 'GET');

/**
 * Shares its URL with `createAppeal`; neither has the `/me` part.
 */
export const listMyAppeals = () => getList<Appeal>('/people/appeals');

/**
 * A new appeal is sent without a status; `updateAppeal` is the call that sends one.
 */
export const createAppeal = (appeal: {
  type: AppealType;
  body: string;
  addresseeRole: AddresseeRole;
}) => apiRequest('/people/appeals', 'POST', appeal);

/** An empty comment takes the stored one away. */
export const updateAppeal = (
  appealId: string,
  { status, resultComment }: { status: AppealStatus; resultComment: string | null },
) =>
  apiRequest(path`/people/appeals/${appealId}`, 'PATCH', {
    status,
    resultComment: resultComment || null,
  });

/**
 * The mark carries no time of its own, while a log that is read back has `at`.
 */
export const createMyTimeLog = (mark: NewTimeLog) =>
  apiRequest('/people/me/time-logs', 'POST', mark);

export const listMyTimeLogs = () => getList<TimeLog>('/people/me/time-logs');

/**
 * Absent bounds stay out of the query: `(undefined, '2026-05-31')` asks for `?to=2026-05-31`.
 */
export const getMyTimesheetSummary = (from?: string, to?: string) =>
  apiRequest<TimesheetSummary>(
    withQuery('/people/me/timesheet-summary', query({ from, to }, 'from', 'to')),
    'GET',
  );

/**
 * Sends the document's id alone; the version in `DocumentAcknowledgement` is not the caller's to
 * give.
 */
export const acknowledgeDocument = (documentId: string) =>
  apiRequest('/people/me/document-acknowledgements', 'POST', { documentId });

export const listMyAcknowledgements = () =>
  apiRequest<DocumentAcknowledgement[]>('/people/me/document-acknowledgements', 'GET');

/**
 * The fact is sent without an `id` or a date; `listMyTargetFacts` returns facts that have `at`.
 */
export const createMyTargetFact = (fact: Pick<TargetFact, 'metric' | 'value'>) =>
  apiRequest('/people/me/employee-target-facts', 'POST', fact);

/**
 * Filters appear in the order named here, so 'revenue' with just an end date gives
 * `?metric=revenue&to=2026-05-31`.
 */
export const listMyTargetFacts = (metric?: TargetMetric, from?: string, to?: string) =>
  apiRequest<TargetFact[]>(
    withQuery(
      '/people/me/employee-target-facts',
      query({ metric, from, to }, 'metric', 'from', 'to'),
    ),
    'GET',
  );

export const getMyPayrollSummary = (from?: string, to?: string) =>
  apiRequest<PayrollSummary>(
    withQuery('/people/me/payroll-summary', query({ from, to }, 'from', 'to')),
    'GET',
  );

export const getMyEvaluationSummary = (from?: string, to?: string) =>
  apiRequest<EvaluationSummary>(
    withQuery('/people/me/evaluation-summary', query({ from, to }, 'from', 'to')),
    'GET',
  );
