import { useQuery } from '@tanstack/react-query';
import { fetchChronicle, fetchChronicleMe } from '@/api/chronicleApi';
import {
  createCrmContactComment,
  createCrmContactTask,
  deleteCrmContactComment,
  listCrmContactComments,
  listCrmContactTasks,
} from '@/api/crmApi';
import type { TaskPriority } from '@/api/tasksApi';
import { invalidate } from '@/data/invalidate';
import { useAction } from '@/data/useAction';
import { useList } from '@/data/useList';
import { useFormValue, useRecordForm } from '@/data/useRecordForm';
import { refresh } from '@/lib/queryClient';
import { notifyInfo } from '@/toast';
import { CONTACT_HISTORY_PREVIEW } from '../crmContactConstants';
import { crmKeys } from '../crmKeys';
import type { CrmRights } from './useCrmRights';

export function useContactComments(contactId: string) {
  const queryKey = crmKeys.comments(contactId);
  const { items: comments, query: contactCommentsQ } = useList(
    { queryKey, queryFn: () => listCrmContactComments(contactId) },
    contactId !== '',
  );
  const commentForm = useRecordForm({ key: contactId, empty: { body: '' } });
  const refreshComments = () => {
    void refresh(crmKeys.history(contactId));
    return refresh(queryKey);
  };
  const createCommentM = useAction(
    async () => {
      await commentForm.submit(({ body }) => {
        if (!body.trim()) throw new Error('Введите текст комментария');
        return createCrmContactComment(contactId, { body: body.trim() });
      });
      await refreshComments();
    },
    { subject: contactId, errorText: 'Не удалось добавить комментарий' },
  );
  const deleteCommentM = useAction(
    (commentId: string) => deleteCrmContactComment(contactId, commentId).then(refreshComments),
    { subject: contactId, rowId: (id) => id, errorText: 'Не удалось удалить комментарий' },
  );
  return { comments, contactCommentsQ, commentForm, createCommentM, deleteCommentM };
}

export function useContactTasks(contactId: string, defaultAssigneeId: string) {
  const queryKey = crmKeys.tasks(contactId);
  const { items: tasks, query: contactTasksQ } = useList(
    { queryKey, queryFn: () => listCrmContactTasks(contactId) },
    contactId !== '',
  );
  const taskForm = useRecordForm({
    key: contactId,
    empty: {
      title: '',
      description: '',
      assigneeUserId: defaultAssigneeId,
      priority: 'normal' as TaskPriority,
      deadlineDay: '',
    },
  });
  const createTaskM = useAction(
    async () => {
      const task = await taskForm.submit(
        ({ title, description, assigneeUserId, priority, deadlineDay }) => {
          if (!title.trim()) throw new Error('Введите название задачи');
          if (!assigneeUserId) throw new Error('Выберите исполнителя');
          return createCrmContactTask(contactId, {
            title: title.trim(),
            assigneeUserId,
            description: description.trim() || undefined,
            priority,
            deadlineAt: deadlineDay ? `${deadlineDay}T12:00:00.000Z` : undefined,
          });
        },
        { clear: ['title', 'description', 'priority', 'deadlineDay'] },
      );
      notifyInfo(`Задача «${task.title}» создана`);
      await invalidate('task', queryKey);
    },
    { subject: contactId, errorText: 'Не удалось создать задачу' },
  );
  return { tasks, contactTasksQ, taskForm, createTaskM };
}

export function useContactHistory(contactId: string, { profile, canReadChronicle }: CrmRights) {
  // A form, because its value resets for each contact.
  const paging = useRecordForm({ key: contactId, empty: { limit: CONTACT_HISTORY_PREVIEW } });
  const limit = useFormValue(paging, 'limit');
  const seesAll = profile?.isOwnerOrAdmin ?? false;
  const fetchEvents = seesAll ? fetchChronicle : fetchChronicleMe;
  const contactHistoryQ = useQuery({
    queryKey: [...crmKeys.history(contactId), seesAll, limit],
    queryFn: () =>
      fetchEvents({ entityType: 'crm_contact', entityId: contactId, limit, offset: 0 }),
    enabled: contactId !== '' && canReadChronicle,
  });
  return {
    contactHistoryQ,
    contactHistoryLimit: limit,
    setContactHistoryLimit: (next: number) => paging.set({ limit: next }),
  };
}
