import { queryOptions, useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import {
  getHelpContextGreeting,
  getHelpPopularQuestions,
  listHelpConversations,
  listHelpMessages,
  sendHelpMessage,
} from '@/api/helpApi';
import { createChatStore, takeFromComposer, useIsAnswering } from '@/components/chat/chatStore';
import { useAnswerPoll } from '@/components/chat/useAnswerPoll';
import { useOpenDialog } from '@/components/chat/useOpenDialog';
import { sendOnce } from '@/data/sendOnce';
import { useAction } from '@/data/useAction';
import { isChanging } from '@/data/writes';
import { asItems } from '@/lib/asItems';

const helpQueries = {
  conversations: queryOptions({
    queryKey: ['helpConversations'],
    queryFn: () => listHelpConversations(40, 0),
  }),
  messages: (conversationId: string | null) =>
    queryOptions({
      queryKey: ['helpMessages', conversationId],
      queryFn: () => listHelpMessages(conversationId ?? '', 120, 0),
      enabled: conversationId !== null,
    }),
  greeting: (page: string) =>
    queryOptions({
      queryKey: ['helpGreeting', page],
      queryFn: () => getHelpContextGreeting(page || undefined),
      staleTime: 60_000,
    }),
  popular: queryOptions({
    queryKey: ['helpPopularQuestions'],
    queryFn: getHelpPopularQuestions,
    staleTime: 120_000,
  }),
};

/** Text that a push has cut short is there when the panel opens again. */
export const helpChat = createChatStore();

const QUESTION = ['helpMessage'] as const;

export type HelpChatState = ReturnType<typeof useHelpChatState>;

export function useHelpChatState(currentPage: string) {
  const conversationsQ = useQuery(helpQueries.conversations);
  const conversations = asItems(conversationsQ.data);
  const { dialogId, isNewDialog, openDialog, openerAfterRequest } = useOpenDialog(
    helpChat,
    conversations[0]?.id,
  );
  const messagesQ = useQuery({
    ...helpQueries.messages(dialogId),
    refetchInterval: useAnswerPoll(helpChat),
  });
  const greetingQ = useQuery(helpQueries.greeting(currentPage));
  const popularQ = useQuery(helpQueries.popular);

  useEffect(
    () => () => {
      // Every opening starts with the first dialog, unless a text was left in another one.
      const isFree = helpChat.getState().text === '' && !isChanging(QUESTION);
      if (isFree) helpChat.setState({ dialogId: undefined });
    },
    [],
  );

  const sendM = useAction(
    async (question: string) => {
      const open = openerAfterRequest();
      const clearComposer = takeFromComposer(helpChat, question);
      let conversationId = dialogId;
      /** Of the open dialog; for a new one, of the newest, which it may have become. */
      const readMessages = async () => {
        conversationId = dialogId ?? asItems(await listHelpConversations(1, 0))[0]?.id ?? null;
        return conversationId ? asItems(await listHelpMessages(conversationId, 120, 0)) : [];
      };
      await sendOnce(
        {
          id: `help/${question}`,
          shown: dialogId && messagesQ.data ? asItems(messagesQ.data) : undefined,
          read: readMessages,
        },
        ({ role, content }) => role === 'user' && content === question,
        async () => {
          const result = await sendHelpMessage({
            message: question,
            conversationId: dialogId ?? undefined,
            currentPage: currentPage || undefined,
          });
          conversationId = result?.conversationId || dialogId;
        },
      );
      clearComposer();
      open(conversationId);
    },
    { record: QUESTION, report: 'none', errorText: 'Не удалось отправить сообщение' },
  );
  const send = (text: string) => {
    if (!isChanging(QUESTION)) sendM.mutate(text.trim());
  };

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
    sendM,
    isAnswering: useIsAnswering(helpChat, sendM.isPending, messagesQ),
    send,
    chipPick: (question: string) => {
      // If it fails, it is there to be sent again. What the user has typed stays.
      if (helpChat.getState().text.trim() === '') helpChat.setState({ text: question });
      send(question);
    },
  };
}
