import type { InboundSyncResult } from '@/api/userMailSettingsApi';
import { memberOf, normalEmail } from '../../core/accounts';
import { badRequest, forbidden, notFound } from '../../core/errors';
import { bodyOf, isOwnerOrAdmin, router, textOf } from '../../core/http';
import { newestFirst } from '../../core/lists';
import { notify } from '../../core/notices';
import { counterparties } from '../counterparties';
import { crmContacts } from '../crm/records';
import { mailSettingsOf, userMailboxes, userMailboxOf } from './mailboxes';
import { blankEmail, emails, linksOf, unfetchedEmails } from './records';

/** Where an e-mail from this address belongs: with the last one sent to it, else with its owner. */
function linksOfSender(company: { id: string }, sender: string) {
  const isSender = (address?: string | null) => normalEmail(address ?? '') === normalEmail(sender);
  const [answered] = emails
    .of(company)
    .where('direction', 'outbound')
    .filter(({ toEmail }) => isSender(toEmail))
    .sort(newestFirst);
  if (answered) return linksOf(answered);
  const contact = crmContacts
    .of(company)
    .all()
    .find(({ email }) => isSender(email));
  if (contact) return linksOf({ ...contact, crmContactId: contact.id });
  const counterparty = counterparties
    .of(company)
    .all()
    .find(({ contactInfo }) => isSender(contactInfo?.email));
  return counterparty ? linksOf({ counterpartyId: counterparty.id }) : null;
}

export const inbound = router();

inbound.post('/users/me/mail-settings/sync-inbound', async (c) => {
  const { me } = c.var;
  const { company } = me;
  const userId = textOf((await bodyOf(c)).mailboxUserId) || me.user.id;
  if (userId !== me.user.id && !isOwnerOrAdmin(me)) throw forbidden();
  if (!memberOf(company, userId)) throw notFound('Сотрудник не найден.');
  const { receiveBlockReason, receiveEmail, receiveSource } = mailSettingsOf(company, userId);
  if (receiveBlockReason || !receiveEmail) throw badRequest(receiveBlockReason ?? '');

  const waiting = unfetchedEmails
    .of(company)
    .all()
    .filter(({ toEmail }) => !toEmail || normalEmail(toEmail) === normalEmail(receiveEmail));
  let imported = 0;
  for (const { id, fromEmail, subject, bodyHtml, createdAt } of waiting) {
    unfetchedEmails.of(company).remove(id);
    const links = linksOfSender(company, fromEmail ?? '');
    if (!links) continue;
    const email = emails.of(company).insert({
      ...blankEmail(),
      ...links,
      direction: 'inbound',
      status: 'received',
      isRead: false,
      fromEmail,
      toEmail: receiveEmail,
      subject,
      bodyHtml,
      mailboxUserId: receiveSource === 'user' ? userId : null,
      sentAt: createdAt,
    });
    imported++;
    notify(company, [userId], {
      type: 'inbound_mail_received',
      source: 'mail',
      body: `${fromEmail}: ${subject ?? 'Без темы'}`,
      payload: { ...links, entityType: 'inbound_email', entityId: email.id, emailId: email.id },
    });
  }
  userMailboxes.of(company).update(userMailboxOf(company, userId).id, {
    lastInboundSyncAt: new Date().toISOString(),
    lastInboundSyncStatus: `получено писем: ${imported}`,
  });
  return c.json<InboundSyncResult>({
    imported,
    skippedUnrelated: waiting.length - imported,
    receiveSource,
  });
});
