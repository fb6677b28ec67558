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
import { BELL_NEWS_KEY } from '@/data/bellKeys';
import { useAction } from '@/data/useAction';
import { prepareTaskChatUploadAsset } from '@/files/userUpload';
import { useUpload } from '@/files/useUpload';
import type { PickedFile } from '@/lib/multipart';
import { refresh } from '@/lib/queryClient';
import { usePollInterval } from '@/navigation/usePollInterval';
import { useScreenFocused } from '@/navigation/useScreenFocused';
import { notifyInfo } from '@/toast';
import { taskKeys } from '../taskKeys';
import { pickAttachments } from './chooseAttachments';
import { stabilizeTaskMessagesPage } from './taskChatAttachmentUrls';
import { taskMessageKeys } from './taskMessageKeys';

export const PAGE = 200;
const NO_MESSAGES: TaskMessage[] = [];
const POLL_MS = 15_000;

type ReplyTarget = { id: string; body: string; userName: string };

/** Reset whenever a task is opened, also the same one again. */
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

type Options = { selectedTaskId: string | null; canReadTasks: boolean };

/** The chat's share of the tasks screen's state. */
export function useTaskChatState({ selectedTaskId, canReadTasks }: Options) {
  const isOpen = selectedTaskId !== null;
  const isFocused = useScreenFocused(isOpen);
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

  const { data, isError, refetch, dataUpdatedAt } = useQuery({
    queryKey: taskMessageKeys.page(selectedTaskId, messagesFromStart),
    queryFn: () =>
      listMessages(
        selectedTaskId ?? '',
        messagesFromStart ? { limit: PAGE, offset: 0 } : { limit: PAGE, tail: true },
      ),
    enabled: isOpen && canReadTasks,
    // Opening a chat always refetches it: the newest messages are what the user came for.
    staleTime: 0,
    refetchInterval: usePollInterval(POLL_MS, isOpen),
    structuralSharing: (cached, fetched) =>
      stabilizeTaskMessagesPage(fetched as TaskMessagePage, cached as TaskMessagePage | undefined),
  });

  const lastMarked = useRef<{ page: TaskMessagePage | undefined; at: number }>(undefined);
  useEffect(() => {
    if (!selectedTaskId) lastMarked.current = undefined;
    if (!selectedTaskId || !dataUpdatedAt || !isFocused) return;
    const last = lastMarked.current;
    const hasNews = !last || last.page !== data;
    // A cached chat is marked at once; the refetch right after it counts only if it brings news.
    if (!hasNews && Date.now() - last.at < POLL_MS / 2) return;
    lastMarked.current = { page: data, at: Date.now() };
    const markRead = async () => {
      await markTaskMessagesRead(selectedTaskId);
      await markNotificationsReadByEntity('task', selectedTaskId);
      if (hasNews) void refresh(BELL_NEWS_KEY);
      await refresh(taskKeys.all);
    };
    markRead().catch(() => {
      // The next load tries again.
      lastMarked.current = undefined;
    });
  }, [selectedTaskId, data, dataUpdatedAt, isFocused]);

  /** Starts a new draft in its own store, which a send that is still running can't touch. */
  const setEditingMessageId = (id: string | null, text = '') => {
    const draft = createStore(() => text);
    setChat((now) => ({ ...now, editingMessageId: id, msg: draft }));
  };

  const requireTaskId = () => {
    if (!selectedTaskId) throw new Error('Нет задачи');
    return selectedTaskId;
  };
  /** Awaits only the chat, so that the next message doesn't wait for the task list. */
  const refreshChat = async (taskId: string) => {
    await refresh(taskMessageKeys.chat(taskId));
    void refresh(taskMessageKeys.last(taskId), taskKeys.all);
  };

  const sendMessageM = useAction(
    async () => {
      const taskId = requireTaskId();
      const text = msg.getState();
      if (editingMessageId) await editTaskMessage(taskId, editingMessageId, text);
      else await createMessage(taskId, text, { replyToMessageId: replyToMessage?.id });
      // Text typed during the request stays.
      msg.setState((now) => (now.startsWith(text) ? now.slice(text.length) : now));
      setChat((now) =>
        now.msg === msg && now.replyToMessage === replyToMessage
          ? { ...now, replyToMessage: null, editingMessageId: null }
          : now,
      );
      notifyInfo(editingMessageId ? 'Сообщение изменено' : 'Сообщение отправлено');
      await refreshChat(taskId);
    },
    { subject: selectedTaskId },
  );

  const uploadMessageFileM = useUpload(
    async (files) => {
      const taskId = requireTaskId();
      if (files.length === 1) await uploadMessageFile(taskId, files[0]);
      else await uploadMessageFiles(taskId, files);
      notifyInfo('Файл отправлен');
      await refreshChat(taskId);
    },
    { subject: selectedTaskId, pick: pickAttachments, prepare: prepareTaskChatUploadAsset },
  );

  const uploadVoiceMessageM = useAction(
    async ({ file, durationMs }: { file: PickedFile; durationMs: number }) => {
      const taskId = requireTaskId();
      await uploadVoiceMessage(taskId, file, durationMs);
      notifyInfo('Голосовое отправлено');
      await refreshChat(taskId);
    },
    { subject: selectedTaskId },
  );

  const deleteTaskMessageM = useAction(
    async (messageId: string) => {
      const taskId = requireTaskId();
      await deleteTaskMessage(taskId, messageId);
      notifyInfo('Сообщение удалено');
      await refreshChat(taskId);
    },
    { subject: selectedTaskId, rowId: (messageId) => messageId },
  );

  return {
    /** Read it with `useStore(s.msg)`: a keystroke re-renders only that component. */
    msg,
    setMsg: msg.setState,
    replyToMessage,
    setReplyToMessage: setter('replyToMessage'),
    editingMessageId,
    setEditingMessageId,
    messagesFromStart,
    setMessagesFromStart: setter('messagesFromStart'),
    messagesQ: { data, isError, refetch },
    messages: data?.items ?? NO_MESSAGES,
    sendMessageM,
    uploadMessageFileM,
    uploadVoiceMessageM,
    deleteTaskMessageM,
  };
}

export type TaskChatState = ReturnType<typeof useTaskChatState>;
