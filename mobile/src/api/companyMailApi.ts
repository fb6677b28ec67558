import { apiPostForm, apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';
import { formOfFiles } from '@/lib/multipart';

/** What the attachments of one e-mail may add up to. */
export const MAX_OUTBOUND_ATTACHMENTS_BYTES = 15 * 1024 * 1024;

/** The shared mailbox only, personal ones with the shared one behind them, or personal ones only. */
export type MailMode = 'shared' | 'per_user' | 'per_user_required';

export type CompanyMailSettings = {
  smtpHost?: string | null;
  smtpPort?: number | null;
  smtpSecure: boolean;
  smtpUser?: string | null;
  fromEmail?: string | null;
  fromName?: string | null;
  defaultSignatureHtml?: string | null;
  imapHost?: string | null;
  imapPort?: number | null;
  imapSecure?: boolean | null;
  mailMode?: MailMode | null;
  imapPollIntervalSec?: number | null;
  configured: boolean;
  hasPassword: boolean;
};

/** Without an `smtpPassword` the stored one stays. */
export type CompanyMailSettingsPatch = Omit<CompanyMailSettings, 'configured' | 'hasPassword'> & {
  smtpPassword?: string;
};

/** The kind "kp_send" is for sending a proposal. */
export type EmailTemplate = {
  id: string;
  kind: string;
  name: string;
  subjectTemplate: string;
  bodyHtmlTemplate: string;
};

/** What an e-mail is filed under. */
type CorrespondenceLinks = {
  crmContactId?: string | null;
  counterpartyId?: string | null;
  dealId?: string | null;
  projectId?: string | null;
};

export type CorrespondenceDirection = 'inbound' | 'outbound';

export type CorrespondenceItem = CorrespondenceLinks & {
  id: string;
  direction: CorrespondenceDirection;
  /** "sent" for an e-mail that went out; any other word is a failure. */
  status: string;
  errorMessage?: string | null;
  subject?: string | null;
  fromEmail?: string | null;
  toEmail?: string | null;
  authorName?: string | null;
  mailboxUserName?: string | null;
  sentAt?: string | null;
  createdAt: string;
  isRead: boolean;
  bodyPreview?: string | null;
  attachments?: { id: string }[] | null;
  proposalId?: string | null;
};

export type CorrespondenceFilter = CorrespondenceLinks & {
  authorUserId?: string;
  mailboxUserId?: string;
  direction?: CorrespondenceDirection;
  from?: string;
  to?: string;
  page?: number;
  limit?: number;
};

export type StagedEmailAttachment = { storageKey: string; filename: string; sizeBytes: number };

export type OutboundEmail = CorrespondenceLinks & {
  to: string;
  cc: string | null;
  subject: string;
  bodyHtml: string;
  templateId?: string;
  proposalId?: string | null;
  includeDefaultSignature: boolean;
  attachmentStorageKeys: string[];
  inReplyToEmailId?: string;
};

export const getCompanyMailSettings = () =>
  apiRequest<CompanyMailSettings>('/company/settings/mail', 'GET');

export const patchCompanyMailSettings = (body: CompanyMailSettingsPatch) =>
  apiRequest('/company/settings/mail', 'PATCH', body);

export const sendCompanyMailTest = () =>
  apiRequest<{ sentTo: string }>('/company/settings/mail/test', 'POST', {});

export const sendCompanyMailImapTest = () =>
  apiRequest<{ message: string }>('/company/settings/mail/test-imap', 'POST', {});

export const listEmailTemplates = () =>
  apiRequest<EmailTemplate[]>('/company/email-templates', 'GET');

export const patchEmailTemplate = (id: string, body: Omit<EmailTemplate, 'id' | 'kind'>) =>
  apiRequest(path`/company/email-templates/${id}`, 'PATCH', body);

/** The journal polls: a response from a cache would hide new e-mails. */
export const listOutboundEmails = (filters: CorrespondenceFilter = {}) =>
  apiRequest<{ items: CorrespondenceItem[]; total?: number | null; hasMore?: boolean | null }>(
    withQuery(
      '/outbound-emails',
      query(
        filters,
        'crmContactId',
        'counterpartyId',
        'dealId',
        'projectId',
        'authorUserId',
        'mailboxUserId',
        'direction',
        'from',
        'to',
        'page',
        'limit',
      ),
    ),
    'GET',
    undefined,
    { cache: 'no-store' },
  );

export const getOutboundEmail = (id: string) =>
  apiRequest<CorrespondenceItem & { bodyHtml: string }>(path`/outbound-emails/${id}`, 'GET');

export const markOutboundEmailsRead = (ids: string[]) =>
  apiRequest('/outbound-emails/read', 'POST', { ids });

export const getCorrespondenceUnreadCount = (filters: CorrespondenceLinks = {}) =>
  apiRequest<{ unread?: number | null }>(
    withQuery(
      '/outbound-emails/unread-count',
      query(filters, 'crmContactId', 'counterpartyId', 'dealId', 'projectId'),
    ),
    'GET',
    undefined,
    { cache: 'no-store' },
  );

export const stageOutboundEmailAttachment = ({
  uri,
  name,
  mimeType,
}: {
  uri: string;
  name: string;
  mimeType?: string | null;
}) =>
  apiPostForm<StagedEmailAttachment>(
    '/outbound-emails/staging-attachments',
    formOfFiles('file', { uri, name, type: mimeType }),
  );

export const sendOutboundEmail = (body: OutboundEmail) =>
  apiRequest('/outbound-emails', 'POST', body);

export const getEmailAttachmentDownloadUrl = (emailId: string, attachmentId: string) =>
  apiRequest<{ url: string; filename?: string | null }>(
    path`/outbound-emails/${emailId}/attachments/${attachmentId}/download`,
    'GET',
  );
