import { useQuery } from '@tanstack/react-query';
import { useDeferredValue } from 'react';
import { getTasksSummary, listTasks, type Task, type TaskSummary } from '@/api/tasksApi';
import { useDraft } from '@/lib/drafts';
import { TASK_PAGE_SIZE } from '../taskConstants';
import { taskKeys } from '../taskKeys';
import { visibleTasks } from '../visibleTasks';
import type { ServerFilters, TaskFilters } from './useTaskFilters';
import type { TaskRights } from './useTaskRights';

const NO_TASKS: Task[] = [];
const NOTHING_COUNTED: TaskSummary = {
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

/** The page of tasks, the counters over it, and what of the page is shown. */
export function useTaskList({ canReadTasks, isManagerOrAbove }: TaskRights, filters: TaskFilters) {
  const { quickStatus, sortBy, search } = filters;
  const tasksQ = useQuery({ ...pageQuery(filters, isManagerOrAbove), enabled: canReadTasks });
  const counters = useQuery({ ...summaryQuery(filters, isManagerOrAbove), enabled: canReadTasks });

  // The field shows a letter at once, the list follows when there is time.
  const searchQuery = useDeferredValue(useDraft(search, 'searchQuery'));

  const tasks = tasksQ.data?.items ?? NO_TASKS;
  const tasksFilteredSorted = visibleTasks(tasks, { search: searchQuery, quickStatus, sortBy });
  return {
    tasksQ,
    tasks,
    tasksTotal: Number(tasksQ.data?.total ?? tasks.length),
    tasksSummary: counters.data ?? NOTHING_COUNTED,
    isSummaryFetching: counters.isFetching,
    isSearching: searchQuery.trim() !== '',
    tasksFilteredSorted,
  };
}

export type TaskList = ReturnType<typeof useTaskList>;
