import type * as api from '@/api/companyMailApi';
import type { UserMailSettings, UserMailSettingsPatch } from '@/api/userMailSettingsApi';
import { badRequest } from '../../core/errors';
import { adminsOnly, bodyOf, done, router, textOf } from '../../core/http';
import {
  companyMailboxes,
  companyMailboxOf,
  isConfigured,
  mailSettingsOf,
  userMailboxes,
  userMailboxOf,
} from './mailboxes';
import { emailTemplates, isEmailAddress } from './records';

export const settings = router();

const IMAP_WORKS = { message: 'Подключение к IMAP установлено.' };

settings.get('/company/settings/mail', adminsOnly, (c) => {
  const mailbox = companyMailboxOf(c.var.me.company);
  return c.json<api.CompanyMailSettings>({ ...mailbox, configured: isConfigured(mailbox) });
});

const isPort = (port: number | null | undefined) =>
  port === null || port === undefined || (Number.isInteger(port) && port > 0 && port < 65_536);

settings.patch('/company/settings/mail', adminsOnly, async (c) => {
  const { company } = c.var.me;
  const { smtpPassword, ...patch } = await bodyOf<api.CompanyMailSettingsPatch>(c);
  if (!isPort(patch.smtpPort) || !isPort(patch.imapPort)) throw badRequest('Неверный порт.');
  if (patch.fromEmail && !isEmailAddress(patch.fromEmail)) throw badRequest('Неверный адрес.');
  const { id, hasPassword } = companyMailboxOf(company);
  companyMailboxes
    .of(company)
    .update(id, { ...patch, hasPassword: hasPassword || Boolean(smtpPassword) });
  return done(c);
});

settings.post('/company/settings/mail/test', adminsOnly, (c) => {
  const { company, user } = c.var.me;
  if (!isConfigured(companyMailboxOf(company))) throw badRequest('SMTP компании не настроен.');
  return c.json({ sentTo: user.email });
});

settings.post('/company/settings/mail/test-imap', adminsOnly, (c) => {
  const { imapHost, hasPassword } = companyMailboxOf(c.var.me.company);
  if (!imapHost || !hasPassword) throw badRequest('IMAP компании не настроен.');
  return c.json(IMAP_WORKS);
});

settings.get('/users/me/mail-settings', (c) =>
  c.json<UserMailSettings>(mailSettingsOf(c.var.me.company, c.var.me.user.id)),
);

settings.patch('/users/me/mail-settings', async (c) => {
  const { company, user } = c.var.me;
  const body = await bodyOf<UserMailSettingsPatch>(c);
  const mailbox = userMailboxOf(company, user.id);
  const email = body.email === undefined ? mailbox.email : textOf(body.email) || null;
  const hasPassword = mailbox.hasPassword || Boolean(body.password);
  const { displayName, signatureHtml, isConnected = mailbox.isConnected } = body;
  if (email && !isEmailAddress(email)) throw badRequest('Неверный адрес.');
  if (isConnected && !(email && hasPassword)) throw badRequest('Укажите адрес и пароль ящика.');
  userMailboxes
    .of(company)
    .update(mailbox.id, { email, hasPassword, displayName, signatureHtml, isConnected });
  return done(c);
});

settings.post('/users/me/mail-settings/test-outbound', (c) => {
  const { company, user } = c.var.me;
  const { blockReason, fromEmail } = mailSettingsOf(company, user.id);
  if (blockReason) throw badRequest(blockReason);
  return c.json({ fromEmail, sentTo: user.email });
});

settings.post('/users/me/mail-settings/test-inbound', (c) => {
  const { receiveBlockReason } = mailSettingsOf(c.var.me.company, c.var.me.user.id);
  if (receiveBlockReason) throw badRequest(receiveBlockReason);
  return c.json(IMAP_WORKS);
});

settings.get('/company/email-templates', (c) =>
  c.json<api.EmailTemplate[]>(emailTemplates.of(c.var.me.company).all()),
);

settings.patch('/company/email-templates/:id', adminsOnly, async (c) => {
  const { id } = emailTemplates.at(c, 'Шаблон не найден.');
  const { name, subjectTemplate, bodyHtmlTemplate } = await bodyOf<api.EmailTemplate>(c);
  emailTemplates.of(c.var.me.company).update(id, { name, subjectTemplate, bodyHtmlTemplate });
  return done(c);
});
