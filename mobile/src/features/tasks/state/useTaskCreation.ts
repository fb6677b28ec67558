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

/** What has left its list since it was chosen is no longer shown, so it isn't sent either. */
const ifListed = (id: string, list: readonly { id: string }[]) =>
  list.some((one) => one.id === id) ? id : '';

/** The form for a new task. */
export function useTaskCreation(
  { currentUserId = '' }: TaskRights,
  {
    employeeProfilesList,
    projectsForSelect,
    taskCreateDocsList,
    taskCreateOpsList,
  }: TaskDirectories,
) {
  const newTaskForm = useRecordForm({ record: ['task'], empty: EMPTY });
  useAskOnBack({
    ...newTaskForm,
    // What was only chosen is soon chosen again.
    hasUnsent: () => {
      const { title, description } = newTaskForm.getValues();
      return newTaskForm.hasUnsent() && (title + description).trim() !== '';
    },
  });
  const isEmployee = (id: string) => employeeProfilesList.some(({ userId }) => userId === id);
  const assigneeOr = (chosen: string) => (isEmployee(chosen) ? chosen : currentUserId);
  const primaryCreateAssignee = assigneeOr(useFormValue(newTaskForm, 'createAssigneeUserId'));

  const createTaskM = useAction(
    async () => {
      await newTaskForm.submit((task) => {
        const assigneeUserId = assigneeOr(task.createAssigneeUserId);
        if (!assigneeUserId) throw new Error('Выберите исполнителя задачи.');
        const others = task.createExtraAssigneeIds.filter(
          (id) => isEmployee(id) && id !== assigneeUserId,
        );
        return createTask({
          title: task.title,
          assigneeUserId,
          additionalAssigneeUserIds: others.length > 0 ? others : undefined,
          description: task.description || undefined,
          priority: task.priority,
          deadlineAt: deadlineToServer(task.deadlineAt),
          documentId: ifListed(task.documentId, taskCreateDocsList) || undefined,
          operationId: ifListed(task.operationId, taskCreateOpsList) || undefined,
          projectId: ifListed(task.createProjectId, projectsForSelect) || undefined,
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
