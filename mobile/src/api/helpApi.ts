/*
 * Sends questions to the help assistant and reads its conversations, messages, popular questions
 * and a greeting for the current page. Sending a message is typed to return no more than a
 * conversation id, so the answer's text has to be read with a separate request for that
 * conversation's messages. Both paged lists may come with null or absent items.
 */
import { apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';

export type HelpConversation = { id: string; title?: string | null };

export type HelpMessage = {
  id: string;
  /** "user" or "assistant". */
  role: string;
  content: string;
  payload?: {
    /** The web-app path that the answer points to. */
    route?: string | null;
    /** The assistant had no answer of its own. */
    fallbackTriggered?: boolean | null;
  } | null;
};

export type HelpContextGreeting = { greeting?: string | null; suggestions?: string[] | null };

export type HelpPopularQuestion = { slug: string; question: string };

/**
 * The id in the response is the one listHelpMessages needs to fetch the exchange.
 */
export const sendHelpMessage = (body: {
  message: string;
  conversationId?: string;
  currentPage?: string;
}) => apiRequest<{ conversationId?: string | null }>('/help/message', 'POST', body);

export const listHelpConversations = (limit = 20, offset = 0) =>
  apiRequest<{ items?: HelpConversation[] | null }>(
    path`/help/conversations?limit=${limit}&offset=${offset}`,
    'GET',
  );

export const listHelpMessages = (conversationId: string, limit = 50, offset = 0) =>
  apiRequest<{ items?: HelpMessage[] | null }>(
    path`/help/conversations/${conversationId}/messages?limit=${limit}&offset=${offset}`,
    'GET',
  );

export const getHelpPopularQuestions = () =>
  apiRequest<HelpPopularQuestion[]>('/help/popular-questions', 'GET');

/**
 * Without a page the query is empty and the bare path is requested.
 */
export const getHelpContextGreeting = (currentPage?: string) =>
  apiRequest<HelpContextGreeting>(
    withQuery('/help/context-greeting', query({ currentPage }, 'currentPage')),
    'GET',
  );
