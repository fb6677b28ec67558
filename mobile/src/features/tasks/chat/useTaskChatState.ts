import { useQuery } from '@tanstack/react-query';
import { type SetStateAction, useEffect, useRef, useState } from 'react';
import { createStore, type StoreApi } from 'zustand';
import { markNotificationsReadByEntity } from '@/api/inAppNotificationsApi';
import {
  createMessage,
  deleteTaskMessage,
  editTaskMessage,
  listMessages,
  markTaskMessagesRead,
  type TaskMessage,
  type TaskMessagePage,
  uploadMessageFile,
  uploadMessageFiles,
  uploadVoiceMessage,
} from '@/api/tasksApi';
import { BELL_NEWS_KEY } from '@/features/notifications/bellKeys';
import type { PickedFile } from '@/lib/multipart';
import { queryClient, refresh } from '@/lib/queryClient';
import { useAction } from '@/lib/useAction';
import { useScreenFocused } from '@/navigation/useScreenFocused';
import { notifyInfo } from '@/toast';
import { taskKeys } from '../taskKeys';
import { stabilizeTaskMessagesPage } from './taskChatAttachmentUrls';
import { taskMessageKeys } from './taskMessageKeys';

export const PAGE = 200;
const NO_MESSAGES: TaskMessage[] = [];
const POLL_MS = 15_000;
export const MAX_FILES = 10;

type ReplyTarget = { id: string; body: string; userName: string };

/** What one opening of a task's chat holds. Opening a task, also the same one again, begins anew. */
type OpenChat = {
  taskId: string | null;
  msg: StoreApi<string>;
  replyToMessage: ReplyTarget | null;
  editingMessageId: string | null;
  messagesFromStart: boolean;
};

const openChat = (taskId: string | null): OpenChat => ({
  taskId,
  msg: createStore(() => ''),
  replyToMessage: null,
  editingMessageId: null,
  messagesFromStart: false,
});

/** The list of tasks knows the newest message: it is there at once, the others follow. */
function newestKnown(taskId: string | null): TaskMessagePage | undefined {
  if (!taskId) return undefined;
  const newest = queryClient.getQueryData<TaskMessage | null>(taskMessageKeys.last(taskId));
  return newest ? { items: [newest], total: 1 } : undefined;
}

type Options = { selectedTaskId: string | null; canReadTasks: boolean };

/** The chat's share of the tasks screen's record. */
export function useTaskChatState({ selectedTaskId, canReadTasks }: Options) {
  const inFront = useScreenFocused();
  const [current, setChat] = useState(() => openChat(selectedTaskId));
  let chat = current;
  if (chat.taskId !== selectedTaskId) {
    chat = openChat(selectedTaskId);
    setChat(chat);
  }
  const { msg, replyToMessage, editingMessageId, messagesFromStart } = chat;

  const setter =
    <Key extends keyof OpenChat>(key: Key) =>
    (next: SetStateAction<OpenChat[Key]>) =>
      setChat((now) => ({ ...now, [key]: typeof next === 'function' ? next(now[key]) : next }));

  const { data, isError, isPlaceholderData, refetch, dataUpdatedAt } = useQuery({
    queryKey: taskMessageKeys.page(selectedTaskId, messagesFromStart),
    queryFn: () =>
      listMessages(
        selectedTaskId ?? '',
        messagesFromStart ? { limit: PAGE, offset: 0 } : { limit: PAGE, tail: true },
      ),
    enabled: selectedTaskId !== null && canReadTasks,
    placeholderData: () => (messagesFromStart ? undefined : newestKnown(selectedTaskId)),
    // Whoever opens a chat wants to read what was written a moment ago.
    staleTime: 0,
    refetchInterval: inFront && POLL_MS,
    structuralSharing: (cached, fetched) =>
      stabilizeTaskMessagesPage(
        fetched as TaskMessagePage,
        (cached as TaskMessagePage | undefined) ?? newestKnown(selectedTaskId),
      ),
  });

  // The messages whose notices have left the bell: polls without news don't disturb it.
  const bellKnows = useRef<TaskMessagePage>(undefined);
  useEffect(() => {
    if (!selectedTaskId) bellKnows.current = undefined;
    if (!selectedTaskId || !dataUpdatedAt || !inFront) return;
    const markRead = async () => {
      await markTaskMessagesRead(selectedTaskId);
      await markNotificationsReadByEntity('task', selectedTaskId);
      if (bellKnows.current !== data) void refresh(BELL_NEWS_KEY);
      bellKnows.current = data;
      await refresh(taskKeys.all);
    };
    // The next load tries again.
    markRead().catch(() => undefined);
  }, [selectedTaskId, data, dataUpdatedAt, inFront]);

  const openTask = () => {
    if (!selectedTaskId) throw new Error('Нет задачи');
    return selectedTaskId;
  };
  /** Done when the chat shows what was sent: the next message need not wait for the task list. */
  const refreshChat = async (taskId: string) => {
    await refresh(taskMessageKeys.chat(taskId));
    void refresh(taskMessageKeys.last(taskId), taskKeys.all);
  };

  const sendMessageM = useAction(
    async () => {
      const taskId = openTask();
      const text = msg.getState();
      if (editingMessageId) await editTaskMessage(taskId, editingMessageId, text);
      else await createMessage(taskId, text, { replyToMessageId: replyToMessage?.id });
      // What was typed while it was on its way stays.
      msg.setState((now) => (now.startsWith(text) ? now.slice(text.length) : now));
      setChat((now) =>
        now.msg === msg && now.editingMessageId === editingMessageId
          ? { ...now, replyToMessage: null, editingMessageId: null }
          : now,
      );
      notifyInfo(editingMessageId ? 'Сообщение изменено' : 'Сообщение отправлено');
      await refreshChat(taskId);
    },
    { subject: selectedTaskId },
  );

  const uploadMessageFileM = useAction(
    async (chosen: PickedFile[]) => {
      const taskId = openTask();
      const files = chosen.filter(({ uri }) => uri);
      const [first] = files;
      if (!first) throw new Error('Файлы не выбраны');
      if (files.length > MAX_FILES) throw new Error('Не больше 10 файлов за одно сообщение');
      if (files.length === 1) await uploadMessageFile(taskId, first);
      else await uploadMessageFiles(taskId, files);
      notifyInfo('Файл отправлен');
      await refreshChat(taskId);
    },
    { subject: selectedTaskId },
  );

  const uploadVoiceMessageM = useAction(
    async ({ file, durationMs }: { file: PickedFile; durationMs: number }) => {
      const taskId = openTask();
      await uploadVoiceMessage(taskId, file, durationMs);
      notifyInfo('Голосовое отправлено');
      await refreshChat(taskId);
    },
    { subject: selectedTaskId },
  );

  const deleteTaskMessageM = useAction(
    async (messageId: string) => {
      const taskId = openTask();
      await deleteTaskMessage(taskId, messageId);
      notifyInfo('Сообщение удалено');
      await refreshChat(taskId);
    },
    { subject: selectedTaskId },
  );

  return {
    /** Read it with `useStore(s.msg)`: a keystroke redraws who reads it and nothing else. */
    msg,
    setMsg: msg.setState,
    replyToMessage,
    setReplyToMessage: setter('replyToMessage'),
    editingMessageId,
    setEditingMessageId: setter('editingMessageId'),
    messagesFromStart,
    setMessagesFromStart: setter('messagesFromStart'),
    messagesQ: { data, isError, isPlaceholderData, refetch },
    messages: data?.items ?? NO_MESSAGES,
    sendMessageM,
    uploadMessageFileM,
    uploadVoiceMessageM,
    deleteTaskMessageM,
  };
}

export type TaskChatState = ReturnType<typeof useTaskChatState>;
