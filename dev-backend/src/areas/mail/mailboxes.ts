import type { CompanyMailSettings } from '@/api/companyMailApi';
import type { UserMailSettings } from '@/api/userMailSettingsApi';
import { Collection } from '../../core/store';

type Company = { id: string };

// No server is ever contacted, so a password is not kept: only that there is one.

type CompanyMailbox = Omit<CompanyMailSettings, 'configured'>;

type UserMailbox = {
  userId: string;
  email: string | null;
  hasPassword: boolean;
  displayName: string | null;
  signatureHtml: string | null;
  isConnected: boolean;
  lastInboundSyncAt: string | null;
  lastInboundSyncStatus: string | null;
};

export const companyMailboxes = new Collection<CompanyMailbox>();
export const userMailboxes = new Collection<UserMailbox>();

export const companyMailboxOf = (company: Company) =>
  companyMailboxes.of(company).all()[0] ??
  companyMailboxes.of(company).insert({ smtpSecure: true, hasPassword: false });

export const userMailboxOf = (company: Company, userId: string) =>
  userMailboxes.of(company).find('userId', userId) ??
  userMailboxes.of(company).insert({
    userId,
    email: null,
    hasPassword: false,
    displayName: null,
    signatureHtml: null,
    isConnected: false,
    lastInboundSyncAt: null,
    lastInboundSyncStatus: null,
  });

export const isConfigured = ({ smtpHost, fromEmail, hasPassword }: CompanyMailbox) =>
  Boolean(smtpHost && fromEmail && hasPassword);

/** The user's mailbox as the company's mode makes it: their own, the shared one or none. */
export function mailSettingsOf(company: Company, userId: string): UserMailSettings {
  const shared = companyMailboxOf(company);
  const own = userMailboxOf(company, userId);
  const mailMode = shared.mailMode ?? 'shared';
  const usesOwn = mailMode !== 'shared' && own.isConnected;
  const lacksOwn = mailMode === 'per_user_required' && !usesOwn;
  const address = lacksOwn ? null : usesOwn ? own.email : shared.fromEmail;
  const canSignIn = Boolean(address) && (usesOwn || shared.hasPassword);
  const sendReady = canSignIn && Boolean(shared.smtpHost);
  const receiveReady = canSignIn && Boolean(shared.imapHost);
  const reason = (server: string) =>
    lacksOwn ? 'Подключите личный почтовый ящик.' : `${server} компании не настроен.`;
  return {
    email: own.email,
    hasPassword: own.hasPassword,
    displayName: own.displayName,
    signatureHtml: own.signatureHtml,
    isConnected: own.isConnected,
    defaultSignatureHtml: (usesOwn && own.signatureHtml) || shared.defaultSignatureHtml,
    mailMode,
    smtpHost: shared.smtpHost,
    imapHost: shared.imapHost,
    imapPollIntervalSec: shared.imapPollIntervalSec,
    sendReady,
    fromEmail: sendReady ? address : null,
    fromName: usesOwn ? own.displayName : shared.fromName,
    blockReason: sendReady ? null : reason('SMTP'),
    receiveReady,
    receiveEmail: receiveReady ? address : null,
    receiveSource: usesOwn ? 'user' : 'company',
    receiveBlockReason: receiveReady ? null : reason('IMAP'),
    lastInboundSyncAt: own.lastInboundSyncAt,
    lastInboundSyncStatus: own.lastInboundSyncStatus,
  };
}
