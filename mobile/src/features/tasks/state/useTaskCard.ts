import { type Task, updateTask } from '@/api/tasksApi';
import { invalidate } from '@/data/invalidate';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { notifyInfo } from '@/toast';
import { deadlineToLocal, deadlineToServer } from '../taskDeadline';
import { taskKeys } from '../taskKeys';
import type { OpenTask } from './useOpenTask';

const EMPTY = { title: '', description: '', deadline: '', counterpartyId: '', projectId: '' };

const toFields = (task: Task): typeof EMPTY => ({
  title: task.title ?? '',
  description: task.description ?? '',
  deadline: deadlineToLocal(task.deadlineAt),
  counterpartyId: task.counterpartyId ?? '',
  projectId: task.projectId ?? '',
});

/** The editable fields of the open task. */
export function useTaskCard({ selected, selectedTaskId, fetchedTask }: OpenTask) {
  const cardForm = useRecordForm({
    key: selectedTaskId,
    query: fetchedTask,
    toFields,
    empty: EMPTY,
  });

  const saveTaskDetailsM = useAction(
    async () => {
      if (!selected) throw new Error('Нет задачи');
      const { id, deadlineAt } = selected;
      await cardForm.submit(({ title, description, deadline, counterpartyId, projectId }) => {
        if (!title.trim()) throw new Error('Укажите название');
        // The field has no seconds, so an unchanged deadline goes back as it came.
        const isSameDeadline = deadline === deadlineToLocal(deadlineAt);
        return updateTask(id, {
          title: title.trim(),
          description: description.trim() || null,
          counterpartyId: counterpartyId || null,
          projectId: projectId || null,
          deadlineAt: (isSameDeadline ? deadlineAt : deadlineToServer(deadline)) ?? null,
        });
      });
      notifyInfo('Изменения сохранены');
      await invalidate('task', taskKeys.all, taskKeys.one(id));
    },
    { subject: selectedTaskId },
  );

  return { cardForm, saveTaskDetailsM };
}

export type TaskCard = ReturnType<typeof useTaskCard>;
