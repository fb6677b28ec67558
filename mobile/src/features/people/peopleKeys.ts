import { queryOptions } from '@tanstack/react-query';
import { getMemberAccess, listStaffingUnits } from '@/api/peopleApi';
import type { UtcRange } from '@/format/utcBounds';

const bounds = ({ from, to }: UtcRange) => [from ?? '', to ?? ''];

export const peopleKeys = {
  profiles: ['employeeProfiles'],
  documents: ['peopleDocuments'],
  evaluationRows: ['evaluationRegistryRows'],
  officeRows: ['officeTimesheetRows'],
  /** An employee's marks and their summary. */
  marks: [['timeLogsForUser'], ['timesheetSummaryForUser']],
  instructions: ['instructionCompliance'],
  appeals: ['companyAppeals'],
  appealsAnalytics: ['appealsAnalytics'],
  payrollReport: ['payroll-report'],
  allPayrollEntries: ['payrollEntries'],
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

export const staffingUnitsQuery = queryOptions({
  queryKey: ['staffingUnits'],
  queryFn: listStaffingUnits,
});

export const memberAccessQuery = (userId: string) =>
  queryOptions({ queryKey: ['memberAccess', userId], queryFn: () => getMemberAccess(userId) });
