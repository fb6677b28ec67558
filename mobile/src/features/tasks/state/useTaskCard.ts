import { type Task, updateTask } from '@/api/tasksApi';
import { forgetSent } from '@/lib/drafts';
import { refresh } from '@/lib/queryClient';
import { useAction } from '@/lib/useAction';
import { notifyInfo } from '@/toast';
import { deadlineToLocal, deadlineToServer } from '../taskDeadline';
import { taskKeys } from '../taskKeys';
import type { CardFields, OpenTask } from './useOpenTask';

/** The card as the form shows it before anybody changes a field. */
export const cardOf = (task: Task): CardFields => ({
  title: task.title ?? '',
  description: task.description ?? '',
  deadline: deadlineToLocal(task.deadlineAt),
  counterpartyId: task.counterpartyId ?? '',
  projectId: task.projectId ?? '',
});

export function useTaskCard({ selected, selectedTaskId, cardChanges }: OpenTask) {
  const saveTaskDetailsM = useAction(
    async () => {
      if (!selected) throw new Error('Нет задачи');
      const { id, deadlineAt = null } = selected;
      const changes = cardChanges.getState();
      const card = { ...cardOf(selected), ...changes };
      const title = card.title.trim();
      if (!title) throw new Error('Укажите название');
      await updateTask(id, {
        title,
        description: card.description.trim() || null,
        counterpartyId: card.counterpartyId || null,
        projectId: card.projectId || null,
        // The field knows no seconds: a deadline that nobody touched goes back as it came.
        deadlineAt: changes.deadline ? deadlineToServer(changes.deadline) : deadlineAt,
      });
      notifyInfo('Изменения сохранены');
      await refresh(taskKeys.all, taskKeys.one(id), taskKeys.processContext(id));
      forgetSent(cardChanges, changes);
    },
    { subject: selectedTaskId },
  );

  return { saveTaskDetailsM };
}
