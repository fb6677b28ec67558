import { takeFromComposer, useIsAnswering } from '@/components/chat/chatStore';
import { invalidate } from '@/data/invalidate';
import { useAction } from '@/data/useAction';
import { isChanging, mayHaveHappened, useIsChanging } from '@/data/writes';
import {
  AI_CHAT_FILE_PICKER_TYPES,
  assertAiChatUploadFileName,
  prepareUserUploadAsset,
} from '@/files/userUpload';
import { useUpload } from '@/files/useUpload';
import { refusalReason } from '@/lib/errorTexts';
import { isNotFound } from '@/lib/isNotFound';
import type { PickedFile } from '@/lib/multipart';
import { pickDocuments } from '@/platform/filePickers';
import { createSessionStore } from '@/session/sessionStore';
import { watchSession } from '@/session/watchSession';
import { extractErrorMessage } from '@/toast';
import { askAdvisor, continueDialog, listedIds, type Question } from './askAdvisor';
import { type AdvisorDialogs, advisorChat } from './useAdvisorDialogs';

/** It outlives the panel, like the text beside it. */
const useQuestion = createSessionStore<{
  file: PickedFile | null;
  failed: (Question & { text: string }) | null;
  demoBanner: string | null;
}>(() => ({ file: null, failed: null, demoBanner: null }));

/** For a full or deleted dialog, which would refuse every retry. The composer still holds the text. */
export const forgetFailureIn = (dialogId: string) =>
  useQuestion.setState(({ failed }) => ({ failed: failed?.dialogId === dialogId ? null : failed }));

function keepFailure(question: Question, failure: unknown) {
  const text = refusalReason(failure) || extractErrorMessage(failure, 'Не удалось отправить');
  const mayBeAsked = question.mayBeAsked || mayHaveHappened(failure);
  useQuestion.setState({ failed: { ...question, mayBeAsked, text } });
  // The limit may have been reached.
  void invalidate('advisorLimits');
}

// One at a time, whichever dialog it is for.
const QUESTION = ['advisorMessage'] as const;

export type AdvisorSending = ReturnType<typeof useAdvisorSending>;

export function useAdvisorSending({
  dialogId,
  messagesQ,
  openerAfterRequest,
  dropDialog,
}: AdvisorDialogs) {
  const { file, failed, demoBanner } = useQuestion();

  const sendM = useAction(
    async (question: Question) => {
      const open = openerAfterRequest();
      const clearComposer = takeFromComposer(advisorChat, question.message);
      useQuestion.setState({ failed: null });
      const sessionEnded = watchSession();
      const result = await askAdvisor(question).catch((failure: unknown) => {
        // The next user must not read it.
        if (sessionEnded()) throw failure;
        // Deleted on another device: it would refuse every retry.
        if (question.dialogId && isNotFound(failure)) dropDialog(question.dialogId);
        else keepFailure(question, failure);
        throw failure;
      });
      clearComposer();
      useQuestion.setState((now) => ({
        file: now.file === question.file ? null : now.file,
        demoBanner: typeof result?.demoBanner === 'string' ? result.demoBanner : null,
      }));
      open(result?.conversationId || question.dialogId);
    },
    {
      record: QUESTION,
      changes: ['advisorMessage', 'advisorDialog'],
      errorText: 'Не удалось отправить',
    },
  );
  const send = (question: Question) => {
    if (!isChanging(QUESTION)) sendM.mutate(question);
  };

  const pickFileM = useUpload(
    async ([{ uri, name, type }]) => useQuestion.setState({ file: { uri, name, type } }),
    {
      pick: () => pickDocuments({ types: AI_CHAT_FILE_PICKER_TYPES }),
      prepare: (asset) => {
        assertAiChatUploadFileName(asset.name);
        return prepareUserUploadAsset(asset);
      },
      errorText: 'Не удалось выбрать файл',
    },
  );

  const rollover = ['advisorDialog', dialogId ?? '', 'rollover'] as const;
  const rolloverM = useAction(
    async () => {
      if (!dialogId) throw new Error('Диалог не выбран');
      const open = openerAfterRequest();
      const result = await continueDialog(dialogId);
      forgetFailureIn(dialogId);
      open(result?.conversationId?.trim());
    },
    {
      record: rollover,
      changes: ['advisorDialog', 'advisorMessage', 'advisorLimits'],
      errorText: 'Не удалось открыть новый диалог',
    },
  );

  // Also while the panel stands over the screen in which it was sent.
  const isSending = useIsChanging(QUESTION);
  const isAnswering = useIsAnswering(advisorChat, isSending, messagesQ);
  /** Also when the question was for a new dialog, which has begun although the response was lost. */
  const isForOpenDialog = ({ dialogId: id, known }: Question) =>
    id === dialogId || (id === null && dialogId !== null && known?.has(dialogId) === false);
  return {
    file,
    pickFileM,
    removeFile: () => useQuestion.setState({ file: null }),
    demoBanner,
    isSending,
    isAnswering,
    send: (text: string) => {
      const message = text.trim();
      const isRetry =
        failed?.message === message && failed.file === file && isForOpenDialog(failed);
      send(isRetry ? failed : { message, file, dialogId, known: listedIds(dialogId) });
    },
    sendError: failed?.text,
    /** Goes to the dialog in which the send failed, whichever is open now. */
    retry: () => failed && send(failed),
    rolloverM,
    isRollingOver: useIsChanging(rollover),
  };
}
