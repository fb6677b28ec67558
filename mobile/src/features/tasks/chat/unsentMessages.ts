import type { PickedFile } from '@/lib/multipart';
import { createSessionStore } from '@/session/sessionStore';

export type ReplyTarget = { id: string; body: string; userName: string };

export type MessageDraft = {
  text: string;
  replyToMessage: ReplyTarget | null;
  editingMessageId: string | null;
};

export type VoiceMessage = { file: PickedFile; durationMs: number };

type ByTask<Value> = { [taskId: string]: Value | undefined };

/** What could not be sent, by task: a text whose chat has closed meanwhile, and a recording. */
export const useUnsentMessages = createSessionStore<{
  drafts: ByTask<MessageDraft>;
  voices: ByTask<VoiceMessage>;
}>(
  () => ({ drafts: {}, voices: {} }),
  ({ drafts, voices }) => [...Object.values(drafts), ...Object.values(voices)].some(Boolean),
);

export const keepDraft = (taskId: string, draft?: MessageDraft) =>
  useUnsentMessages.setState(({ drafts }) => ({ drafts: { ...drafts, [taskId]: draft } }));

export const keepVoice = (taskId: string, voice?: VoiceMessage) =>
  useUnsentMessages.setState(({ voices }) => ({ voices: { ...voices, [taskId]: voice } }));
