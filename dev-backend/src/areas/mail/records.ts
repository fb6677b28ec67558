import type { CorrespondenceItem, EmailTemplate } from '@/api/companyMailApi';
import { Collection } from '../../core/store';

/** An e-mail of the correspondence journal, sent or received. */
export type Email = Required<
  Omit<
    CorrespondenceItem,
    'id' | 'createdAt' | 'authorName' | 'mailboxUserName' | 'bodyPreview' | 'attachments'
  >
> & {
  bodyHtml: string;
  authorUserId: string | null;
  /** Null for the company's shared mailbox. */
  mailboxUserId: string | null;
  attachmentFileIds: string[];
};

export const emails = new Collection<Email>();

type IncomingEmail = Pick<Email, 'fromEmail' | 'toEmail' | 'subject' | 'bodyHtml'>;

/** E-mails waiting on the mail server. They reach the journal when the app syncs the mailbox. */
export const unfetchedEmails = new Collection<IncomingEmail>();

export const blankEmail = (): Omit<Email, 'direction'> => ({
  status: 'sent',
  errorMessage: null,
  subject: null,
  fromEmail: null,
  toEmail: null,
  bodyHtml: '',
  sentAt: null,
  isRead: true,
  authorUserId: null,
  mailboxUserId: null,
  attachmentFileIds: [],
  crmContactId: null,
  counterpartyId: null,
  dealId: null,
  projectId: null,
  proposalId: null,
});

export const emailTemplates = new Collection<Omit<EmailTemplate, 'id'>>();

/** The modules whose records have a journal. */
export const MAIL_MODULES = ['crm', 'deals', 'finance', 'projects', 'documents'] as const;

export const isEmailAddress = (text: string) => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text);

type Links = Pick<Email, 'crmContactId' | 'counterpartyId' | 'dealId' | 'projectId' | 'proposalId'>;

export const linksOf = (source: Partial<Links>): Links => ({
  crmContactId: source.crmContactId ?? null,
  counterpartyId: source.counterpartyId ?? null,
  dealId: source.dealId ?? null,
  projectId: source.projectId ?? null,
  proposalId: source.proposalId ?? null,
});
