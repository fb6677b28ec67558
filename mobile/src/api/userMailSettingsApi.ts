import { apiRequest } from '@/lib/apiClient';
import type { MailMode } from './companyMailApi';

/** The user's own mailbox, and what the company's setup makes of it. */
export type UserMailSettings = {
  email?: string | null;
  hasPassword: boolean;
  displayName?: string | null;
  signatureHtml?: string | null;
  defaultSignatureHtml?: string | null;
  isConnected: boolean;
  mailMode?: MailMode | null;
  smtpHost?: string | null;
  imapHost?: string | null;
  sendReady: boolean;
  fromEmail?: string | null;
  fromName?: string | null;
  blockReason?: string | null;
  receiveReady: boolean;
  receiveEmail?: string | null;
  /** "company" is the shared mailbox, any other word the user's own. */
  receiveSource?: string | null;
  receiveBlockReason?: string | null;
  lastInboundSyncAt?: string | null;
  lastInboundSyncStatus?: string | null;
  imapPollIntervalSec?: number | null;
};

/** Without a `password` the stored one stays. */
export type UserMailSettingsPatch = {
  email: string;
  password?: string;
  displayName: string | null;
  signatureHtml: string | null;
  isConnected: boolean;
};

export type InboundSyncResult = {
  alreadyRunning?: boolean | null;
  imported?: number | null;
  skippedUnrelated?: number | null;
  repairedDuplicates?: number | null;
  receiveSource?: string | null;
};

export const getUserMailSettings = () =>
  apiRequest<UserMailSettings>('/users/me/mail-settings', 'GET');

export const patchUserMailSettings = (body: UserMailSettingsPatch) =>
  apiRequest('/users/me/mail-settings', 'PATCH', body);

export const sendUserMailTestOutbound = () =>
  apiRequest<{ fromEmail: string; sentTo: string }>(
    '/users/me/mail-settings/test-outbound',
    'POST',
    {},
  );

export const sendUserMailTestInbound = () =>
  apiRequest<{ message: string }>('/users/me/mail-settings/test-inbound', 'POST', {});

export const syncUserMailInbound = (body: { mailboxUserId?: string } = {}) =>
  apiRequest<InboundSyncResult>('/users/me/mail-settings/sync-inbound', 'POST', body);
