import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { createChatStore } from '@/components/chat/chatStore';
import { useOpenDialog } from '@/components/chat/useOpenDialog';
import { asItems } from '@/lib/asItems';
import { revalidate } from '@/lib/queryClient';
import { advisorQueries } from './advisorQueries';

export type AdvisorDialogs = ReturnType<typeof useAdvisorDialogs>;

/** Shared by the module's screen and the shell's panel. */
export const advisorChat = createChatStore();

/** The dialogs, and the messages and limits of the open one. */
export function useAdvisorDialogs(isActive: boolean) {
  const dialogsQ = useQuery(advisorQueries.dialogs);
  const dialogs = asItems(dialogsQ.data);
  const selection = useOpenDialog(advisorChat, dialogs[0]?.id);
  const { dialogId } = selection;

  const messagesQ = useQuery(advisorQueries.messages(dialogId));
  const { data: limits } = useQuery(advisorQueries.limits(dialogId));
  const signalsQ = useQuery(advisorQueries.signals);

  useEffect(() => {
    if (!isActive) return;
    const { dialogs: list, signals, messages } = advisorQueries;
    const shown = [list.queryKey, ['advisorLimits'], signals.queryKey, messages(dialogId).queryKey];
    void revalidate(Date.now(), ...shown);
  }, [isActive, dialogId]);

  const cap = Number(limits?.messagesPerDialog);
  return {
    ...selection,
    dialogsQ,
    dialogs,
    dialog: dialogId ? (dialogs.find(({ id }) => id === dialogId) ?? { id: dialogId }) : null,
    messagesQ,
    messages: asItems(messagesQ.data),
    signals: asItems(signalsQ.data).slice(0, 2),
    cap,
    isLimitReached:
      dialogId !== null && cap > 0 && Number(limits?.userMessagesInConversation ?? 0) >= cap,
    canWriteCurrent: limits?.canWriteCurrent !== false,
    canRollOver: limits?.canStartNewDialog !== false,
  };
}
