import { createTask, type TaskPriority } from '@/api/tasksApi';
import { forgetSent, useDraft, useDrafts } from '@/lib/drafts';
import { refresh } from '@/lib/queryClient';
import { useAction } from '@/lib/useAction';
import { notifyInfo } from '@/toast';
import { deadlineToServer } from '../taskDeadline';
import { taskKeys } from '../taskKeys';
import type { TaskRights } from './useTaskRights';

export type NewTaskFields = {
  title: string;
  description: string;
  priority: TaskPriority;
  deadlineAt: string;
  /** Empty: whoever creates the task does it. */
  createAssigneeUserId: string;
  createExtraAssigneeIds: string[];
  documentId: string;
  operationId: string;
  createProjectId: string;
};

const EMPTY: NewTaskFields = {
  title: '',
  description: '',
  priority: 'normal',
  deadlineAt: '',
  createAssigneeUserId: '',
  createExtraAssigneeIds: [],
  documentId: '',
  operationId: '',
  createProjectId: '',
};

export function useTaskCreation({ currentUserId = '' }: TaskRights) {
  const newTask = useDrafts(EMPTY);
  const primaryCreateAssignee = useDraft(newTask, 'createAssigneeUserId') || currentUserId;

  const createTaskM = useAction(async () => {
    const sent = newTask.getState();
    const assigneeUserId = sent.createAssigneeUserId || currentUserId;
    if (!assigneeUserId) throw new Error('Выберите исполнителя задачи.');
    const others = sent.createExtraAssigneeIds.filter((id) => id && id !== assigneeUserId);
    await createTask({
      title: sent.title,
      assigneeUserId,
      additionalAssigneeUserIds: others.length > 0 ? others : undefined,
      description: sent.description || undefined,
      priority: sent.priority,
      deadlineAt: sent.deadlineAt ? deadlineToServer(sent.deadlineAt) : undefined,
      documentId: sent.documentId || undefined,
      operationId: sent.operationId || undefined,
      projectId: sent.createProjectId || undefined,
    });
    forgetSent(newTask, sent);
    notifyInfo('Задача создана');
    await refresh(taskKeys.all);
  });

  return {
    newTask,
    primaryCreateAssignee,
    /** Whoever does the task in the first place is not also one of the others. */
    setCreateAssigneeUserId: (userId: string) =>
      newTask.setState(({ createExtraAssigneeIds: others }) => ({
        createAssigneeUserId: userId,
        createExtraAssigneeIds: others.filter((id) => id !== (userId || currentUserId)),
      })),
    toggleExtraAssignee: (userId: string) =>
      newTask.setState(({ createExtraAssigneeIds: others }) => ({
        createExtraAssigneeIds: others.includes(userId)
          ? others.filter((id) => id !== userId)
          : [...others, userId],
      })),
    createTaskM,
  };
}
