import { useQuery } from '@tanstack/react-query';
import { useDeferredValue } from 'react';
import { getTasksSummary, listTasks, type Task, type TaskSummary } from '@/api/tasksApi';
import { useFormValue } from '@/data/useRecordForm';
import { useToday } from '@/lib/useToday';
import { TASK_PAGE_SIZE } from '../taskConstants';
import { taskKeys } from '../taskKeys';
import { visibleTasks } from '../visibleTasks';
import type { ServerFilters, TaskFilters } from './useTaskFilters';
import type { TaskRights } from './useTaskRights';

const NO_TASKS: Task[] = [];
const EMPTY_SUMMARY: TaskSummary = {
  active: 0,
  urgent: 0,
  unread: 0,
  overdue: 0,
  done: 0,
  failed: 0,
};

const scopeOf = ({ filterMine, filterProjectId }: ServerFilters, isManagerOrAbove: boolean) => ({
  mine: filterMine && isManagerOrAbove,
  projectId: filterProjectId === 'none' ? undefined : filterProjectId || undefined,
  noProject: filterProjectId === 'none',
});

export const pageQuery = (filters: ServerFilters, isManagerOrAbove: boolean) => {
  const { filterStatus, filterMine, filterProjectId, taskListPage, quickStatus } = filters;
  const unreadOnly = quickStatus === 'unread';
  const key = taskKeys.list(filterStatus, filterMine, filterProjectId, taskListPage, unreadOnly);
  return {
    queryKey: key,
    queryFn: () =>
      listTasks({
        ...scopeOf(filters, isManagerOrAbove),
        status: filterStatus || undefined,
        unreadOnly,
        limit: TASK_PAGE_SIZE,
        offset: taskListPage * TASK_PAGE_SIZE,
      }),
  };
};

export const summaryQuery = (filters: ServerFilters, isManagerOrAbove: boolean) => ({
  queryKey: taskKeys.summary(filters.filterMine, filters.filterProjectId),
  queryFn: () => getTasksSummary(scopeOf(filters, isManagerOrAbove)),
});

/** The current page of tasks, its visible rows and the summary counters. */
export function useTaskList({ canReadTasks, isManagerOrAbove }: TaskRights, filters: TaskFilters) {
  const { quickStatus, sortBy, searchForm, taskListPage, setTaskListPage } = filters;
  const today = useToday();
  const tasksQ = useQuery({ ...pageQuery(filters, isManagerOrAbove), enabled: canReadTasks });
  const taskStatsQ = useQuery({
    ...summaryQuery(filters, isManagerOrAbove),
    enabled: canReadTasks,
  });

  // Deferred, so that a keystroke shows in the field before the list is filtered.
  const searchQuery = useDeferredValue(useFormValue(searchForm, 'searchQuery'));

  const tasks = tasksQ.data?.items ?? NO_TASKS;
  const tasksTotal = Number(tasksQ.data?.total ?? tasks.length);
  const tasksPageCount = Math.max(1, Math.ceil(tasksTotal / TASK_PAGE_SIZE));
  // The last row of the last page was deleted or moved.
  if (tasksQ.data && !tasksQ.isFetching && taskListPage >= tasksPageCount)
    setTaskListPage(tasksPageCount - 1);
  const view = { search: searchQuery, quickStatus, sortBy, today };
  return {
    today,
    tasksQ,
    tasks,
    tasksTotal,
    tasksPageCount,
    tasksSummary: taskStatsQ.data ?? EMPTY_SUMMARY,
    taskStatsQ,
    isSearching: searchQuery.trim() !== '',
    tasksFilteredSorted: visibleTasks(tasks, view),
  };
}

export type TaskList = ReturnType<typeof useTaskList>;
