import type { TaskMessage } from '@/api/tasksApi';
import { leaveForm } from '@/data/leaveForm';
import { type AlertButton, askToDelete, systemAlert } from '@/toast/systemAlert';
import type { TaskChatScreen } from './TaskChatPanel';
import { formatMessageReadReceipt } from './taskChatTime';
import { canDeleteTaskMessage, canEditTaskMessage } from './taskMessageRules';

const doNothing = () => {};

/** Opens nothing when no action is available to this user. */
export function openMessageMenu(s: TaskChatScreen, message: TaskMessage, author: string) {
  const { id, userId } = message;
  const body = message.body ?? '';
  const isOwn = userId === s.currentUserId;
  const rights = {
    currentUserId: s.currentUserId,
    canWriteTasks: s.canWriteTasks,
    taskClosed: s.isSelectedTaskClosed,
  };

  const replaceText = (start: () => void) =>
    leaveForm({ hasUnsent: s.hasUnsentText, reset: doNothing }, start);
  const startReply = () => s.setReplyToMessage({ id, body, userName: author });
  const reply = () => {
    // The draft of a new message becomes the reply; the text of an edit is dropped.
    if (!s.editingMessageId) return startReply();
    replaceText(() => {
      s.setEditingMessageId(null);
      startReply();
    });
  };
  const edit = () =>
    replaceText(() => {
      s.setReplyToMessage(null);
      s.setEditingMessageId(id, body);
    });
  const remove = () =>
    askToDelete('Удалить сообщение?', 'Сообщение исчезнет из чата для всех участников.', () =>
      s.deleteTaskMessageM.mutate(id),
    );

  const entries: (AlertButton | false)[] = [
    s.canWriteTasks && !s.isSelectedTaskClosed && { text: 'Ответить', onPress: reply },
    canEditTaskMessage(message, rights) && { text: 'Изменить', onPress: edit },
    canDeleteTaskMessage(message, rights) && {
      text: 'Удалить',
      style: 'destructive',
      onPress: remove,
    },
    isOwn && { text: formatMessageReadReceipt(message), onPress: doNothing },
  ];
  const buttons = entries.filter((entry) => entry !== false);
  if (buttons.length === 0) return;
  systemAlert(isOwn ? 'Моё сообщение' : author, undefined, [
    ...buttons,
    { text: 'Закрыть', style: 'cancel' },
  ]);
}
