import { createTask, type TaskPriority } from '@/api/tasksApi';
import { useAction } from '@/data/useAction';
import { useFormValue, useRecordForm } from '@/data/useRecordForm';
import { notifyInfo } from '@/toast';
import { useAskOnBack } from '@/uiVisibility';
import { deadlineToServer } from '../taskDeadline';
import type { TaskDirectories } from './useTaskDirectories';
import type { TaskRights } from './useTaskRights';

const EMPTY = {
  title: '',
  description: '',
  priority: 'normal' as TaskPriority,
  deadlineAt: '',
  /** Empty for the signed-in user. */
  createAssigneeUserId: '',
  createExtraAssigneeIds: [] as string[],
  documentId: '',
  operationId: '',
  createProjectId: '',
};

/**
 * What has left its list since it was chosen is no longer shown, so it isn't sent either. A task that
 * could not be created may be sent again before the list has loaded, and keeps its choices then.
 */
const ifListed = (id: string, ids: readonly string[], query?: { data: unknown }) =>
  ids.includes(id) || (query && !query.data) ? id : '';

const idsOf = (list: readonly { id: string }[]) => list.map(({ id }) => id);

/** The form for a new task. */
export function useTaskCreation(
  { currentUserId = '' }: TaskRights,
  {
    employeeProfilesList,
    employeesQ,
    projectsForSelect,
    projectsQ,
    taskCreateDocsList,
    documentsQ,
    taskCreateOpsList,
  }: TaskDirectories,
) {
  const newTaskForm = useRecordForm({ record: ['task'], empty: EMPTY, isContinued: true });
  useAskOnBack({
    ...newTaskForm,
    // What was only chosen is soon chosen again.
    hasUnsent: () => {
      const { title, description } = newTaskForm.getValues();
      return newTaskForm.hasUnsent() && (title + description).trim() !== '';
    },
  });
  const employeeIds = employeeProfilesList.map(({ userId }) => userId);
  const assigneeOf = (chosen: string) => ifListed(chosen, employeeIds, employeesQ) || currentUserId;
  const primaryCreateAssignee = assigneeOf(useFormValue(newTaskForm, 'createAssigneeUserId'));

  const createTaskM = useAction(
    async () => {
      await newTaskForm.submit((task) => {
        const assigneeUserId = assigneeOf(task.createAssigneeUserId);
        if (!assigneeUserId) throw new Error('Выберите исполнителя задачи.');
        const others = task.createExtraAssigneeIds.filter(
          (id) => ifListed(id, employeeIds, employeesQ) && id !== assigneeUserId,
        );
        return createTask({
          title: task.title,
          assigneeUserId,
          additionalAssigneeUserIds: others.length > 0 ? others : undefined,
          description: task.description || undefined,
          priority: task.priority,
          deadlineAt: deadlineToServer(task.deadlineAt),
          documentId: ifListed(task.documentId, idsOf(taskCreateDocsList), documentsQ) || undefined,
          operationId: ifListed(task.operationId, idsOf(taskCreateOpsList)) || undefined,
          projectId:
            ifListed(task.createProjectId, idsOf(projectsForSelect), projectsQ) || undefined,
        });
      });
      notifyInfo('Задача создана');
    },
    { record: ['task'] },
  );

  const extraAssignees = () => newTaskForm.getValues().createExtraAssigneeIds;

  return {
    newTaskForm,
    primaryCreateAssignee,
    /** The main assignee is never also an extra one. */
    setCreateAssigneeUserId: (userId: string) =>
      newTaskForm.set({
        createAssigneeUserId: userId,
        createExtraAssigneeIds: extraAssignees().filter((id) => id !== (userId || currentUserId)),
      }),
    toggleExtraAssignee: (userId: string) => {
      const ids = extraAssignees();
      newTaskForm.set({
        createExtraAssigneeIds: ids.includes(userId)
          ? ids.filter((id) => id !== userId)
          : [...ids, userId],
      });
    },
    createTaskM,
  };
}

export type TaskCreation = ReturnType<typeof useTaskCreation>;
