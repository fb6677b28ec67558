import { type QueryClient, useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { type SetStateAction, useEffect, useState } from 'react';
import { createStore, type StoreApi } from 'zustand';
import { markNotificationsReadByEntity } from '../../../api/inAppNotificationsApi';
import {
  createMessage,
  deleteTaskMessage,
  editTaskMessage,
  listMessages,
  markTaskMessagesRead,
  uploadMessageFile,
  uploadMessageFiles,
  uploadVoiceMessage,
} from '../../../api/tasksApi';
import type { PickedFile } from '../../../lib/multipart';
import { useScreenInFront } from '../../../navigation/useScreenInFront';
import { extractErrorMessage, notifyError, notifyInfo } from '../../../toast';
import { taskMessageKeys } from './taskMessageKeys';

const PAGE = 200;
const POLL_MS = 15_000;
export const MAX_FILES = 10;

export type ReplyTarget = { id: string; body: string; userName: string };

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

/** The tasks' own key covers their summary too. */
async function refreshChat(queryClient: QueryClient, taskId: string) {
  await queryClient.invalidateQueries({ queryKey: taskMessageKeys.chat(taskId) });
  await queryClient.invalidateQueries({ queryKey: taskMessageKeys.last(taskId) });
  await queryClient.invalidateQueries({ queryKey: ['tasks'] });
}

/**
 * `run` does everything itself, also what follows a success: callbacks beside it would see the task
 * that is open by then. Offline it fails at once instead of waiting for another task to be open.
 */
const useChatMutation = <Value = void>(run: (value: Value) => Promise<void>) =>
  useMutation({
    mutationFn: run,
    networkMode: 'always',
    onError: (error) => notifyError(extractErrorMessage(error, error.message)),
  });

type Options = { selectedTaskId: string | null; canReadTasks: boolean };

/** The chat's share of the tasks screen's record. */
export function useTaskChatState({ selectedTaskId, canReadTasks }: Options) {
  const queryClient = useQueryClient();
  const inFront = useScreenInFront();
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

  const messagesQ = useQuery({
    queryKey: taskMessageKeys.page(selectedTaskId, messagesFromStart),
    queryFn: () =>
      listMessages(
        selectedTaskId ?? '',
        messagesFromStart ? { limit: PAGE, offset: 0 } : { limit: PAGE, tail: true },
      ),
    enabled: selectedTaskId !== null && canReadTasks,
    refetchInterval: inFront && POLL_MS,
  });

  const loadedAt = messagesQ.dataUpdatedAt;
  useEffect(() => {
    if (!selectedTaskId || !loadedAt || !inFront) return;
    const markRead = async () => {
      await markTaskMessagesRead(selectedTaskId);
      await markNotificationsReadByEntity('task', selectedTaskId);
      await queryClient.invalidateQueries({ queryKey: ['tasks'] });
    };
    // The next load tries again.
    markRead().catch(() => undefined);
  }, [queryClient, selectedTaskId, loadedAt, inFront]);

  const openTask = () => {
    if (!selectedTaskId) throw new Error('Нет задачи');
    return selectedTaskId;
  };

  const sendMessageM = useChatMutation(async () => {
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
    await refreshChat(queryClient, taskId);
  });

  const uploadMessageFileM = useChatMutation(async (chosen: PickedFile[]) => {
    const taskId = openTask();
    const files = chosen.filter(({ uri }) => uri);
    const [first] = files;
    if (!first) throw new Error('Файлы не выбраны');
    if (files.length > MAX_FILES) throw new Error('Не больше 10 файлов за одно сообщение');
    if (files.length === 1) await uploadMessageFile(taskId, first);
    else await uploadMessageFiles(taskId, files);
    notifyInfo('Файл отправлен');
    await refreshChat(queryClient, taskId);
  });

  const uploadVoiceMessageM = useChatMutation(
    async ({ file, durationMs }: { file: PickedFile; durationMs: number }) => {
      const taskId = openTask();
      await uploadVoiceMessage(taskId, file, durationMs);
      notifyInfo('Голосовое отправлено');
      await refreshChat(queryClient, taskId);
    },
  );

  const deleteTaskMessageM = useChatMutation(async (messageId: string) => {
    const taskId = openTask();
    await deleteTaskMessage(taskId, messageId);
    notifyInfo('Сообщение удалено');
    await refreshChat(queryClient, taskId);
  });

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
    messagesQ,
    messages: messagesQ.data?.items ?? [],
    sendMessageM,
    uploadMessageFileM,
    uploadVoiceMessageM,
    deleteTaskMessageM,
  };
}

export type TaskChatState = ReturnType<typeof useTaskChatState>;
