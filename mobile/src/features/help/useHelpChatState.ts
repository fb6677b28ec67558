import { useQuery } from '@tanstack/react-query';
import {
  getHelpContextGreeting,
  getHelpPopularQuestions,
  listHelpConversations,
  listHelpMessages,
  sendHelpMessage,
} from '@/api/helpApi';
import { useOpenDialog } from '@/components/chat/useOpenDialog';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { asItems } from '@/lib/asItems';
import { refresh } from '@/lib/queryClient';

const helpKeys = {
  conversations: ['helpConversations'],
  messages: (conversationId: string | null) => ['helpMessages', conversationId],
  greeting: (page: string) => ['helpGreeting', page],
  popular: ['helpPopularQuestions'],
};

export type HelpChatState = ReturnType<typeof useHelpChatState>;

export function useHelpChatState(currentPage: string) {
  const conversationsQ = useQuery({
    queryKey: helpKeys.conversations,
    queryFn: () => listHelpConversations(40, 0),
  });
  const conversations = asItems(conversationsQ.data);
  const { dialogId, isNewDialog, openDialog, openerAfterRequest } = useOpenDialog(
    conversations[0]?.id,
  );
  const messagesQ = useQuery({
    queryKey: helpKeys.messages(dialogId),
    queryFn: () => listHelpMessages(dialogId ?? '', 120, 0),
    enabled: dialogId !== null,
  });
  const greetingQ = useQuery({
    queryKey: helpKeys.greeting(currentPage),
    queryFn: () => getHelpContextGreeting(currentPage || undefined),
    staleTime: 60_000,
  });
  const popularQ = useQuery({
    queryKey: helpKeys.popular,
    queryFn: getHelpPopularQuestions,
    staleTime: 120_000,
  });

  const composer = useRecordForm({ empty: { text: '' }, keptAs: 'help-text' });
  const sendM = useAction(
    async () => {
      const open = openerAfterRequest();
      const result = await composer.submit(({ text }) =>
        sendHelpMessage({
          message: text.trim(),
          conversationId: dialogId ?? undefined,
          currentPage: currentPage || undefined,
        }),
      );
      const sentTo = result?.conversationId || dialogId;
      open(sentTo);
      await refresh(helpKeys.conversations, helpKeys.messages(sentTo));
    },
    { report: 'none', errorText: 'Не удалось отправить сообщение' },
  );

  return {
    conversationsQ,
    conversations,
    dialogId,
    openDialog,
    messagesQ,
    messages: asItems(messagesQ.data),
    isLoading: messagesQ.isLoading || (conversationsQ.isLoading && !isNewDialog),
    greetingQ,
    popularQ,
    composer,
    sendM,
    chipPick: (text: string) => {
      composer.set({ text });
      sendM.mutate();
    },
  };
}
