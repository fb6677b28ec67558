import type { User } from './user.ts';

/** A mailbox that only sends. */
const OUTGOING_MAILBOX = {
  smtpHost: 'smtp.example.ru',
  fromEmail: 'office@example.ru',
  smtpPassword: 'пароль-ящика',
};

export const MAILBOX = { ...OUTGOING_MAILBOX, imapHost: 'imap.example.ru' };

export const connectsMailbox = (user: User, mailbox: object = MAILBOX) =>
  user.api('PATCH', '/company/settings/mail', mailbox);

export const connectsOutgoingMail = (user: User) => connectsMailbox(user, OUTGOING_MAILBOX);

/** Puts the company into a usage mode and keeps its other settings. */
export async function usesCompanyFor(owner: User, usageMode: string) {
  const { currentCompanyId, companySettings } = await owner.api<{
    currentCompanyId: string;
    companySettings: object;
  }>('GET', '/auth/profile');
  const settings = { ...companySettings, usageMode };
  await owner.api('PATCH', `/companies/${currentCompanyId}`, { settings });
}
