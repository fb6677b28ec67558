import type { UtcRange } from '@/format/utcBounds';

const bounds = ({ from, to }: UtcRange) => [from ?? '', to ?? ''];

export const peopleKeys = {
  profiles: ['employeeProfiles'],
  staffingUnits: ['staffingUnits'],
  documents: ['peopleDocuments'],
  evaluationRows: ['evaluationRegistryRows'],
  officeRows: ['officeTimesheetRows'],
  summaries: ['timesheetSummaryForUser'],
  appeals: ['companyAppeals'],
  appealsAnalytics: ['appealsAnalytics'],
  payrollReport: ['payroll-report'],
  memberAccess: (userId: string) => ['memberAccess', userId],
  memberProjects: (userId: string) => ['projects', 'forMember', userId],
  payrollEntries: (userId: string) => ['payrollEntries', userId],
  timeLogs: (userId: string, range: UtcRange) => ['timeLogsForUser', userId, ...bounds(range)],
  summary: (userId: string, range: UtcRange) => [
    'timesheetSummaryForUser',
    userId,
    ...bounds(range),
  ],
  /** The key of a query that makes a request for each of these employees. */
  forEach: (family: string[], userIds: string[], range: UtcRange) => [
    ...family,
    userIds.join('|'),
    ...bounds(range),
  ],
};
