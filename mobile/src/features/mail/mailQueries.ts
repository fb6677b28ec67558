import { type CorrespondenceFilter, listEmailTemplates } from '@/api/companyMailApi';
import { getUserMailSettings } from '@/api/userMailSettingsApi';
import { refresh } from '@/lib/queryClient';

/** The record whose e-mails a journal shows. An e-mail matches any of the ids. */
export type JournalEntity = Pick<
  CorrespondenceFilter,
  'crmContactId' | 'counterpartyId' | 'dealId' | 'projectId'
>;

export const mailKeys = {
  userSettings: ['user', 'mail-settings'],
  companySettings: ['company', 'mail-settings'],
  templates: ['company', 'email-templates'],
  lists: ['outbound-emails'],
  list: (request: CorrespondenceFilter) => ['outbound-emails', request],
  unreadCounts: ['outbound-emails-unread-count'],
  unreadCount: ({ crmContactId, counterpartyId, dealId, projectId }: JournalEntity) => [
    'outbound-emails-unread-count',
    crmContactId,
    counterpartyId,
    dealId,
    projectId,
  ],
  email: (id: string) => ['outbound-email', id],
  counterparty: (id: string) => ['moneyCounterparty', id],
};

export const userMailSettingsQuery = {
  queryKey: mailKeys.userSettings,
  queryFn: getUserMailSettings,
};

export const emailTemplatesQuery = { queryKey: mailKeys.templates, queryFn: listEmailTemplates };

/** One e-mail can show in the journals of several records. */
export const refreshJournals = () => refresh(mailKeys.lists, mailKeys.unreadCounts);
