import { useQuery } from '@tanstack/react-query';
import { getTimesheetSummaryForUser, listTimeLogsForUser } from '@/api/peopleApi';
import type { UtcRange } from '@/format/utcBounds';
import { peopleKeys } from '../peopleKeys';

/** One employee's marks and their summary. */
export function useEmployeeTime(userId: string, range: UtcRange) {
  const timeLogsQ = useQuery({
    queryKey: peopleKeys.timeLogs(userId, range),
    queryFn: () => listTimeLogsForUser(userId, range.from, range.to),
  });
  const summaryQ = useQuery({
    queryKey: peopleKeys.summary(userId, range),
    queryFn: () => getTimesheetSummaryForUser(userId, range.from, range.to),
  });
  return { timeLogsQ, summaryQ };
}
