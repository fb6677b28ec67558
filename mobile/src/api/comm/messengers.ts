import { apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';

export type MessengerChannel = 'telegram' | 'max';

/** The company's own bot in one messenger; its token never comes back. */
export type MessengerBotConnection = {
  status: string;
  webhookStatus: string;
  botUsername: string | null;
  lastError: string | null;
  hasToken: boolean;
};

/** How long the attachments of messages are kept. */
export type CommSettings = { retentionMonths: number };

export type MessengerThread = {
  id: string;
  channel: MessengerChannel;
  externalDisplayName: string | null;
  externalUsername: string | null;
  externalChatId: string;
  unreadCount: number;
  lastInboundAt: string | null;
};

export type MessengerMessage = {
  id: string;
  direction: 'outbound' | 'inbound';
  body: string | null;
  attachments?: { kind: string; companyFileId?: string | null }[] | null;
  clientDeletedAt?: string | null;
  clientEditedAt?: string | null;
  createdAt: string;
  deliveryStatus?: string | null;
  deliveryError?: string | null;
};

/** An unbound thread that may belong to the contact. */
export type MessengerBindCandidate = { thread: MessengerThread };

export type CommInbox = { items: MessengerThread[]; unreadTotal: number };

export const fetchTelegramConnection = () =>
  apiRequest<MessengerBotConnection | null>('/company/settings/messenger/telegram', 'GET');

export const connectTelegram = (token: string) =>
  apiRequest('/company/settings/messenger/telegram', 'POST', { token });

export const testTelegramConnection = () =>
  apiRequest('/company/settings/messenger/telegram/test', 'POST');

export const disconnectTelegram = () =>
  apiRequest('/company/settings/messenger/telegram', 'DELETE');

export const fetchMaxConnection = () =>
  apiRequest<MessengerBotConnection | null>('/company/settings/messenger/max', 'GET');

export const connectMax = (token: string) =>
  apiRequest('/company/settings/messenger/max', 'POST', { token });

export const testMaxConnection = () => apiRequest('/company/settings/messenger/max/test', 'POST');

export const disconnectMax = () => apiRequest('/company/settings/messenger/max', 'DELETE');

export const fetchCommSettings = () =>
  apiRequest<CommSettings>('/company/settings/communications', 'GET');

export const patchCommSettings = (body: CommSettings) =>
  apiRequest('/company/settings/communications', 'PATCH', body);

export const fetchCommInbox = (filters: { channel?: MessengerChannel; limit?: number } = {}) =>
  apiRequest<CommInbox>(
    withQuery('/crm/communications/inbox', query(filters, 'channel', 'limit')),
    'GET',
  );

export const fetchContactThreads = (contactId: string, channel?: MessengerChannel) =>
  apiRequest<MessengerThread[]>(
    withQuery(
      path`/crm/communications/contacts/${contactId}/threads`,
      query({ channel }, 'channel'),
    ),
    'GET',
  );

export const fetchThreadMessages = (threadId: string) =>
  apiRequest<MessengerMessage[]>(path`/crm/communications/threads/${threadId}/messages`, 'GET');

export const sendThreadMessage = (threadId: string, text: string) =>
  apiRequest(path`/crm/communications/threads/${threadId}/messages`, 'POST', { body: text });

export const bindThread = (threadId: string, crmContactId: string) =>
  apiRequest<MessengerThread>(path`/crm/communications/threads/${threadId}/bind`, 'POST', {
    crmContactId,
  });

export const openMessengerThread = (body: {
  crmContactId: string;
  channel: MessengerChannel;
  externalChatId: string;
}) => apiRequest<MessengerThread>('/crm/communications/threads/open', 'POST', body);

/** The client sends this code to the company's bot, which binds the chat to the contact. */
export const createBindCode = (contactId: string) =>
  apiRequest<{ code: string }>(path`/crm/communications/contacts/${contactId}/bind-code`, 'POST');

export const markThreadRead = (threadId: string) =>
  apiRequest(path`/crm/communications/threads/${threadId}/read`, 'POST');

export const fetchBindCandidates = (contactId: string) =>
  apiRequest<MessengerBindCandidate[]>(
    path`/crm/communications/contacts/${contactId}/bind-candidates`,
    'GET',
  );
