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

/** What could not be sent, by task: texts whose chat has closed meanwhile, and a recording. */
export const useUnsentMessages = createSessionStore<{
  drafts: ByTask<readonly MessageDraft[]>;
  voices: ByTask<VoiceMessage>;
}>(
  () => ({ drafts: {}, voices: {} }),
  ({ drafts, voices }) => [...Object.values(drafts).flat(), ...Object.values(voices)].some(Boolean),
);

const changeDrafts = (
  taskId: string,
  change: (drafts: readonly MessageDraft[]) => readonly MessageDraft[],
) =>
  useUnsentMessages.setState(({ drafts }) => ({
    drafts: { ...drafts, [taskId]: change(drafts[taskId] ?? []) },
  }));

/** Each opening of the chat takes one, the oldest first. */
export const keepDraft = (taskId: string, draft: MessageDraft) =>
  changeDrafts(taskId, (drafts) => [...drafts, draft]);

export const dropDraft = (taskId: string, draft: MessageDraft) =>
  changeDrafts(taskId, (drafts) => drafts.filter((one) => one !== draft));

export const keepVoice = (taskId: string, voice?: VoiceMessage) =>
  useUnsentMessages.setState(({ voices }) => ({ voices: { ...voices, [taskId]: voice } }));
