import type { Task } from '@/api/tasksApi';
import {
  isTaskClosed,
  isTaskOverdue,
  PRIORITY_SORT_ORDER,
  STATUS_SORT_ORDER,
} from './taskConstants';

/** The summary tiles. "unread" counts unread chats and has nothing to do with a status. */
export type TaskQuickStatus = 'active' | 'urgent' | 'unread' | 'overdue' | 'done' | 'failed';
export type TaskSortKey = 'updatedAt' | 'priority' | 'deadlineAt' | 'status';

const QUICK_FILTERS: Partial<Record<TaskQuickStatus, (task: Task, today: string) => boolean>> = {
  active: (task) => !isTaskClosed(task),
  urgent: (task) => task.priority === 'urgent' && !isTaskClosed(task),
  overdue: isTaskOverdue,
  done: ({ status }) => status === 'done',
  failed: ({ status }) => status === 'failed',
};

const timeOf = (text: string | null | undefined) => {
  const time = Date.parse(text ?? '');
  return Number.isNaN(time) ? Number.POSITIVE_INFINITY : time;
};

const RANKS: Record<Exclude<TaskSortKey, 'updatedAt'>, (task: Task) => number> = {
  priority: ({ priority }) => PRIORITY_SORT_ORDER[priority] ?? 99,
  status: ({ status }) => STATUS_SORT_ORDER[status] ?? 99,
  deadlineAt: ({ deadlineAt }) => timeOf(deadlineAt),
};

const compare = (a: number, b: number) => (a === b ? 0 : a < b ? -1 : 1);

type ListView = {
  search: string;
  quickStatus: TaskQuickStatus | '';
  sortBy: TaskSortKey;
  today: string;
};

/** The loaded page after search, quick filter and sort. */
export function visibleTasks(
  tasks: Task[],
  { search, quickStatus, sortBy, today }: ListView,
): Task[] {
  const words = search.trim().toLowerCase();
  const fits = quickStatus ? QUICK_FILTERS[quickStatus] : undefined;
  const found = tasks.filter(
    (task) =>
      (!fits || fits(task, today)) &&
      (!words ||
        [task.title, task.description].some((text) => (text ?? '').toLowerCase().includes(words))),
  );
  // The server sends the latest first.
  if (sortBy === 'updatedAt') return found;
  const rank = RANKS[sortBy];
  return found.sort(
    (a, b) => compare(rank(a), rank(b)) || compare(timeOf(b.updatedAt), timeOf(a.updatedAt)),
  );
}
