import { bulkDeleteAiTasks, deleteTask } from '@/api/tasksApi';
import { refresh } from '@/lib/queryClient';
import { useAction } from '@/lib/useAction';
import { notifyInfo } from '@/toast';
import { taskKeys } from '../taskKeys';
import type { OpenTask } from './useOpenTask';

export function useTaskRemoval({ selectedTaskId, closeTask }: OpenTask) {
  // The window closes before the refetches, which would look for a task that is no more.
  const deleteTaskM = useAction(async (taskId: string) => {
    await deleteTask(taskId);
    notifyInfo('Задача удалена');
    closeTask(taskId);
    await refresh(taskKeys.all);
  });

  const bulkDeleteAiTasksM = useAction(async () => {
    await bulkDeleteAiTasks();
    notifyInfo('Задачи AI удалены');
    closeTask(selectedTaskId);
    await refresh(taskKeys.all);
  });

  return { deleteTaskM, bulkDeleteAiTasksM };
}
