import { apiPostForm, apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';
import { formOfFiles, type PickedFile } from '@/lib/multipart';

export type AdvisorDialog = { id: string; title?: string | null; createdAt?: string | null };

export type AdvisorAction = {
  id: string;
  /** "navigate", "mutation" or a kind that is only shown. */
  kind: string;
  title?: string | null;
  confirmationText?: string | null;
  /** A link into the web app. */
  href?: string | null;
};

export type AdvisorMessagePayload = {
  actions?: AdvisorAction[] | null;
  /** Present, even if null, when the user's message carried a file. */
  advisorUploadedFile?: object | null;
};

export type AdvisorMessage = {
  id: string;
  /** "user", "system", or else the assistant. */
  role: string;
  content: string;
  createdAt?: string | null;
  payload?: AdvisorMessagePayload | null;
};

export type AdvisorLimits = {
  userMessagesInConversation?: number | null;
  /** Zero or absent means that there is no cap. */
  messagesPerDialog?: number | null;
  /** Both absent count as true. */
  canStartNewDialog?: boolean | null;
  canWriteCurrent?: boolean | null;
};

export type AdvisorSignal = { id: string; title: string; message: string };

/** Where the user is and what they look at. */
export type AdvisorContext = {
  currentSection: 'advisor';
  clientTimezone: string;
  selectedEntityId?: string;
  selectedEntityType?: string;
};

export type AdvisorSendResult = { conversationId?: string | null; demoBanner?: string | null };

export type AdvisorConfirmResult = {
  href?: string | null;
  entityType?: string | null;
  entityId?: string | null;
};

export const listAdvisorDialogs = (limit = 20, offset = 0) =>
  apiRequest<{ items?: AdvisorDialog[] | null }>(
    path`/advisor/dialogs?limit=${limit}&offset=${offset}`,
    'GET',
  );

export const listAdvisorMessages = (dialogId: string, limit = 50, offset = 0) =>
  apiRequest<{ items?: AdvisorMessage[] | null }>(
    path`/advisor/dialogs/${dialogId}/messages?limit=${limit}&offset=${offset}`,
    'GET',
  );

/** Continues a full dialog in a new one. */
export const rolloverAdvisorConversation = (id: string) =>
  apiRequest<{ conversationId?: string | null }>(
    path`/advisor/conversations/${id}/rollover`,
    'POST',
  );

/** Without an id, the limits of a dialog that is yet to begin. */
export const getAdvisorLimits = (conversationId?: string) =>
  apiRequest<AdvisorLimits>(
    withQuery('/advisor/limits', query({ conversationId }, 'conversationId')),
    'GET',
  );

export const renameAdvisorDialog = (id: string, title: string) =>
  apiRequest(path`/advisor/conversations/${id}`, 'PATCH', { title });

export const deleteAdvisorConversation = (id: string) =>
  apiRequest(path`/advisor/conversations/${id}`, 'DELETE');

export const deleteAdvisorMessage = (id: string) =>
  apiRequest(path`/advisor/messages/${id}`, 'DELETE');

export const sendAdvisorMessage = (body: {
  message: string;
  conversationId?: string;
  context: AdvisorContext;
}) => apiRequest<AdvisorSendResult>('/advisor/message', 'POST', body);

export function sendAdvisorMessageWithFile({
  message,
  file,
  conversationId,
  context,
}: {
  message: string;
  file: PickedFile;
  conversationId?: string;
  context?: AdvisorContext;
}) {
  const form = formOfFiles('file', file).append('message', message);
  if (conversationId) form.append('conversationId', conversationId);
  if (context) form.append('context', JSON.stringify(context));
  return apiPostForm<AdvisorSendResult>('/advisor/message-with-file', form);
}

export const confirmAdvisorAction = (body: {
  conversationId: string;
  messageId: string;
  actionId: string;
}) => apiRequest<AdvisorConfirmResult>('/advisor/message/confirm', 'POST', body);

export const listAdvisorSignals = (dismissed?: boolean) =>
  apiRequest<AdvisorSignal[]>(
    withQuery('/advisor/signals', query({ dismissed }, 'dismissed')),
    'GET',
  );

export const patchAdvisorSignal = (id: string, body: { status: 'dismissed' }) =>
  apiRequest(path`/advisor/signals/${id}`, 'PATCH', body);
