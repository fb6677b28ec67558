import { useQueryClient } from '@tanstack/react-query';
import { bulkDeleteAiTasks, deleteTask } from '../../../api/tasksApi';
import { useAction } from '../../../lib/useAction';
import { notifyInfo } from '../../../toast';
import { refresh, taskKeys } from '../taskKeys';
import type { OpenTask } from './useOpenTask';

export function useTaskRemoval({ selectedTaskId, closeTask }: OpenTask) {
  const queryClient = useQueryClient();

  // The window closes before the refetches, which would look for a task that is no more.
  const deleteTaskM = useAction(async (taskId: string) => {
    await deleteTask(taskId);
    notifyInfo('Задача удалена');
    closeTask(taskId);
    await refresh(queryClient, taskKeys.all);
  });

  const bulkDeleteAiTasksM = useAction(async () => {
    await bulkDeleteAiTasks();
    notifyInfo('Задачи AI удалены');
    closeTask(selectedTaskId);
    await refresh(queryClient, taskKeys.all);
  });

  return { deleteTaskM, bulkDeleteAiTasksM };
}
