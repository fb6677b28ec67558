import {
  type AdvisorContext,
  type AdvisorSendResult,
  listAdvisorDialogs,
  listAdvisorMessages,
  rolloverAdvisorConversation,
  sendAdvisorMessage,
  sendAdvisorMessageWithFile,
} from '@/api/advisorApi';
import { mayHaveHappened } from '@/data/writes';
import { asItems } from '@/lib/asItems';
import type { PickedFile } from '@/lib/multipart';
import { queryClient } from '@/lib/queryClient';
import { useAdvisorUiStore } from '@/stores/advisorUiStore';
import { notifyInfo } from '@/toast';
import { advisorQueries } from './advisorQueries';

export type Question = {
  message: string;
  file: PickedFile | null;
  /** Null for a new dialog. */
  dialogId: string | null;
  /** What was listed when it was first sent, to recognise it on the server. Null until that is read. */
  known: ReadonlySet<string> | null;
  /** It has been sent before, and the response was lost. */
  mayBeAsked?: boolean;
};

/** The messages of its dialog; for a new one, the dialogs. Null while they are unknown. */
export function listedIds(dialogId: string | null): Question['known'] {
  const page = dialogId
    ? queryClient.getQueryData(advisorQueries.messages(dialogId).queryKey)
    : queryClient.getQueryData(advisorQueries.dialogs.queryKey);
  return page ? idsIn(page) : null;
}

const idsIn = (page: { items?: { id: string }[] | null }) =>
  new Set(asItems(page).map(({ id }) => id));

const readIds = async (dialogId: string | null) =>
  idsIn(await (dialogId ? listAdvisorMessages(dialogId, 120, 0) : listAdvisorDialogs(30, 0)));

function clientTimeZone() {
  try {
    return Intl.DateTimeFormat().resolvedOptions().timeZone || 'Europe/Moscow';
  } catch {
    return 'Europe/Moscow';
  }
}

function post({ message, file, dialogId }: Question) {
  const { selectedEntityId, selectedEntityType } = useAdvisorUiStore.getState();
  const context: AdvisorContext = {
    currentSection: 'advisor',
    clientTimezone: clientTimeZone(),
    ...(selectedEntityId && { selectedEntityId }),
    ...(selectedEntityType && { selectedEntityType }),
  };
  const body = { message, conversationId: dialogId ?? undefined, context };
  return file ? sendAdvisorMessageWithFile({ ...body, file }) : sendAdvisorMessage(body);
}

/** The dialog that has begun since. */
const findBegun = async (known: ReadonlySet<string>) =>
  asItems(await listAdvisorDialogs(30, 0)).find(({ id }) => !known.has(id))?.id;

/** The dialog that holds the question by now, if the server has got it. */
async function findAsked({ message, dialogId, known }: Question): Promise<string | null> {
  if (!known) return null;
  const id = dialogId ?? (await findBegun(known));
  if (!id) return null;
  const asked = asItems(await listAdvisorMessages(id, 120, 0)).filter(
    // The text of a file stands before the question.
    (one) => !known.has(one.id) && one.role === 'user' && one.content.endsWith(message),
  );
  return asked.length > 0 ? id : null;
}

/**
 * Sends the question. An answer takes long enough for a phone to lose its connection, so a question
 * whose response was lost is looked up on the server instead of being asked twice.
 */
export async function askAdvisor(question: Question) {
  // On a slow network it may be sent before its dialog has loaded. Kept for a retry, too.
  question.known ??= await readIds(question.dialogId);
  const asked = question.mayBeAsked ? await findAsked(question) : null;
  if (asked) return resultOfLost(asked);
  return post(question).catch(async (failure: unknown) => {
    const found = mayHaveHappened(failure) ? await findAsked(question).catch(() => null) : null;
    if (found) return resultOfLost(found);
    throw failure;
  });
}

/** Continues a full dialog in a new one, once: after a lost response the new one is looked up. */
export async function continueDialog(dialogId: string) {
  const known = listedIds(null);
  return rolloverAdvisorConversation(dialogId).catch(async (failure: unknown) => {
    const mayBeThere = known && mayHaveHappened(failure);
    const conversationId = mayBeThere && (await findBegun(known).catch(() => null));
    if (!conversationId) throw failure;
    return { conversationId };
  });
}

function resultOfLost(conversationId: string): AdvisorSendResult {
  notifyInfo('Связь прервалась, но вопрос получен. Ответ появится в диалоге.');
  return { conversationId };
}
