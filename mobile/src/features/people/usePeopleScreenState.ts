import { useBlockShown } from '@/uiVisibility';
import { useEvaluationRegistry } from './evaluation/useEvaluationRegistry';
import { useEmployeeProjects } from './timesheet/useEmployeeProjects';
import { useTimesheet } from './timesheet/useTimesheet';
import { useTimesheetDayEdit } from './timesheet/useTimesheetDayEdit';
import { usePeopleDirectory } from './usePeopleDirectory';

/** What the people screen reads. A block that makes a request per employee loads only on screen. */
export function usePeopleScreenState(isCardOpen: boolean) {
  const isShown = useBlockShown('people');
  const directory = usePeopleDirectory(isCardOpen || isShown('employees') || isShown('staffing'));
  const timesheet = useTimesheet(directory, directory.isManagerOrAbove && isShown('timesheet'));
  const dayEdit = useTimesheetDayEdit(
    directory.isManagerOrAbove && directory.canWritePeople,
    timesheet.timesheetMatrixRows,
    timesheet.officeTimesheetRowsQ,
  );
  const projects = useEmployeeProjects(timesheet.timeLogsForUserId, directory.canWriteProjects);
  const evaluation = useEvaluationRegistry(directory, directory.isOwnerOrAdmin && isShown('eval'));
  return { ...directory, ...timesheet, ...dayEdit, ...projects, ...evaluation };
}
