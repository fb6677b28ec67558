import { getTask, type Task, updateTask } from '@/api/tasksApi';
import { useAction } from '@/data/useAction';
import { useOverwriteGuard } from '@/data/useOverwriteGuard';
import { useRecordForm } from '@/data/useRecordForm';
import { notifyInfo } from '@/toast';
import { deadlineToLocal, deadlineToServer } from '../taskDeadline';
import type { OpenTask } from './useOpenTask';
import type { TaskDirectories } from './useTaskDirectories';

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
  description: () =>
    'Кто-то уже изменил описание, оно показано вверху карточки. Если сохранить ещё раз, ваш текст заменит его.',
};

/** A choice that has left its list since is no longer shown. */
const isUnseen = (
  chosenId: string | undefined,
  list: readonly { id: string }[],
  query: { data: unknown },
) => Boolean(chosenId && query.data) && !list.some(({ id }) => id === chosenId);

/** The editable fields of the open task. */
export function useTaskCard(
  { selectedTaskId, fetchedTask }: OpenTask,
  { taskCounterpartiesList, counterpartiesQ, projectsForSelect, projectsQ }: TaskDirectories,
) {
  const id = selectedTaskId ?? '';
  const record = ['task', id] as const;
  const cardForm = useRecordForm({ record, query: fetchedTask, toFields, empty: EMPTY });

  const stored = fetchedTask.data && toFields(fetchedTask.data);
  const guard = useOverwriteGuard(id, stored, cardForm.getChanges, REFUSALS);

  const saveTaskDetailsM = useAction(
    async () => {
      if (!id) throw new Error('Нет задачи');
      if (!cardForm.getValues().title.trim()) throw new Error('Укажите название');
      const { description, counterpartyId, projectId } = cardForm.getChanges();
      if (isUnseen(counterpartyId, taskCounterpartiesList, counterpartiesQ))
        throw new Error('Этого контрагента больше нет в списке. Выберите другого');
      if (isUnseen(projectId, projectsForSelect, projectsQ))
        throw new Error('Этого проекта больше нет в списке. Выберите другой');
      if (description !== undefined) {
        // When it can't be read, the check is not worth holding up the save.
        const latest = await getTask(id).catch(() => null);
        if (latest) guard.check(toFields(latest));
      }
      await cardForm.saveChanges(toPatch, (patch) => {
        guard.addSent({ description: patch.description ?? undefined });
        return updateTask(id, patch);
      });
      notifyInfo('Изменения сохранены');
    },
    { record },
  );

  return { cardForm, saveTaskDetailsM };
}

export type TaskCard = ReturnType<typeof useTaskCard>;
