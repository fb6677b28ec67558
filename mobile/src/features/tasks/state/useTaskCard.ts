import { getTask, type Task, updateTask } from '@/api/tasksApi';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { notifyInfo } from '@/toast';
import { deadlineToLocal, deadlineToServer } from '../taskDeadline';
import type { OpenTask } from './useOpenTask';

const EMPTY = { title: '', description: '', deadline: '', counterpartyId: '', projectId: '' };

const toFields = (task: Task): typeof EMPTY => ({
  title: task.title ?? '',
  description: task.description ?? '',
  deadline: deadlineToLocal(task.deadlineAt),
  counterpartyId: task.counterpartyId ?? '',
  projectId: task.projectId ?? '',
});

const toPatch = (fields: typeof EMPTY) => ({
  title: fields.title.trim(),
  description: fields.description.trim() || null,
  counterpartyId: fields.counterpartyId || null,
  projectId: fields.projectId || null,
  deadlineAt: deadlineToServer(fields.deadline) ?? null,
});

const REFUSALS = {
  title: 'название задачи',
  deadline: 'срок',
  description: () =>
    'Кто-то уже изменил описание, оно показано вверху карточки. Если сохранить ещё раз, ваш текст заменит его.',
};

/** The editable fields of the open task. */
export function useTaskCard({ selectedTaskId, fetchedTask }: OpenTask) {
  const id = selectedTaskId ?? '';
  const record = ['task', id] as const;
  const cardForm = useRecordForm({
    record,
    query: fetchedTask,
    toFields,
    empty: EMPTY,
    refusals: REFUSALS,
  });

  const saveTaskDetailsM = useAction(
    async () => {
      if (!id) throw new Error('Нет задачи');
      if (!cardForm.getValues().title.trim()) throw new Error('Укажите название');
      await cardForm.saveChanges(toPatch, (patch) => updateTask(id, patch), {
        check: () => getTask(id),
      });
      notifyInfo('Изменения сохранены');
    },
    { record, saves: cardForm },
  );

  return { cardForm, saveTaskDetailsM };
}

export type TaskCard = ReturnType<typeof useTaskCard>;
