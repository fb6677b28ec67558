import type { TaskPriority, TaskStatus } from '@/api/tasksApi';

export const CONTACT_HISTORY_PREVIEW = 3;
export const CONTACT_HISTORY_EXPAND_STEP = 10;

// The contact card words and judges tasks differently from the tasks module, on purpose.

export const TASK_STATUS_LABELS: Readonly<Record<TaskStatus, string>> = {
  new: 'Новая',
  in_progress: 'В работе',
  waiting: 'Ожидает',
  done: 'Готово',
  failed: 'Провалена',
};

export const TASK_PRIORITY_LABELS: Readonly<Record<TaskPriority, string>> = {
  low: 'Низкий',
  normal: 'Обычный',
  high: 'Высокий',
  urgent: 'Срочный',
};

/** By the deadline's instant, not the end of its day; a failed task can be overdue too. */
export const isTaskOverdue = (task: { deadlineAt?: string | null; status: string }) =>
  task.status !== 'done' && Date.parse(task.deadlineAt ?? '') < Date.now();
