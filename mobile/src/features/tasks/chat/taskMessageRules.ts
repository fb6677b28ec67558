import type { TaskMessage } from '@/api/tasksApi';
import { attachmentsOf } from './taskChatAttachmentUrls';

/** Until then an author may change or take back a message. */
const TASK_MESSAGE_DELETE_MAX_AGE_MS = 86_400_000;

type MessageRuleContext = {
  currentUserId?: string | null;
  canWriteTasks: boolean;
  taskClosed: boolean;
};

export function canDeleteTaskMessage(
  { userId, createdAt }: TaskMessage,
  { currentUserId, canWriteTasks, taskClosed }: MessageRuleContext,
): boolean {
  const isOwn = Boolean(currentUserId) && userId === currentUserId;
  // A time that can't be read gives no age, and no age is young enough.
  const age = Date.now() - Date.parse(createdAt);
  return canWriteTasks && !taskClosed && isOwn && age <= TASK_MESSAGE_DELETE_MAX_AGE_MS;
}

/** There is nothing to rewrite in a voice note. */
export function canEditTaskMessage(message: TaskMessage, context: MessageRuleContext): boolean {
  const attachments = attachmentsOf(message);
  const isVoiceOnly =
    attachments.length > 0 && attachments.every(({ kind }) => kind?.toLowerCase() === 'voice');
  return canDeleteTaskMessage(message, context) && !isVoiceOnly;
}
