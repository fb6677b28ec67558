import assert from 'node:assert/strict';
import { test } from 'node:test';
import { anonymous, signUp } from '../testing';

const MAILBOX = {
  smtpHost: 'smtp.example.ru',
  imapHost: 'imap.example.ru',
  fromEmail: 'office@example.ru',
  smtpPassword: 'пароль-ящика',
};

const email = (fields: object) => ({ to: 'client@example.ru', subject: 'Смета', ...fields });

test('the mode decides whose mailbox sends, and no password comes back', async () => {
  const owner = await signUp();
  const own = async () => (await owner.get('/users/me/mail-settings')).body;
  assert.equal((await owner.post('/outbound-emails', email({}))).status, 400);

  await owner.patch('/company/settings/mail', MAILBOX);
  assert.equal((await own()).fromEmail, 'office@example.ru');
  await owner.patch('/company/settings/mail', { mailMode: 'per_user_required' });
  assert.equal((await own()).sendReady, false);
  const personal = { email: 'anna@example.ru', password: 'пароль-ящика', isConnected: true };
  await owner.patch('/users/me/mail-settings', personal);
  assert.equal((await own()).fromEmail, 'anna@example.ru');

  const shared = (await owner.get('/company/settings/mail')).body;
  assert.equal(shared.hasPassword, true);
  assert.doesNotMatch(JSON.stringify([shared, await own()]), /пароль-ящика/);
});

test('a sent e-mail matches any of its ids, and its attachment opens without a session', async () => {
  const owner = await signUp();
  await owner.patch('/company/settings/mail', MAILBOX);
  const form = new FormData();
  form.append('file', new File(['итого'], 'Смета.txt'));
  const { storageKey } = (await owner.post('/outbound-emails/staging-attachments', form)).body;
  const links = { dealId: 'd1', projectId: 'p1' };
  await owner.post('/outbound-emails', email({ ...links, attachmentStorageKeys: [storageKey] }));

  const { items } = (await owner.get('/outbound-emails?dealId=d1&projectId=p1&crmContactId=x'))
    .body;
  assert.equal(items.length, 1);
  const [{ id, attachments }] = items;
  const link = await owner.get(`/outbound-emails/${id}/attachments/${attachments[0].id}/download`);
  const { bytes } = await anonymous.get(link.body.url.split('/api')[1]);
  assert.equal(new TextDecoder().decode(bytes), 'итого');
});

test('a sync files e-mails by their sender and skips strangers', async () => {
  const owner = await signUp();
  await owner.patch('/company/settings/mail', MAILBOX);
  const client = { name: 'Клиент', type: 'client', contactInfo: { email: 'client@example.ru' } };
  const { id } = (await owner.post('/money/counterparties', client)).body;
  await owner.post('/dev/incoming-email', { from: 'Client@example.ru' });
  await owner.post('/dev/incoming-email', { from: 'spam@example.ru' });

  const sync = '/users/me/mail-settings/sync-inbound';
  const { imported, skippedUnrelated } = (await owner.post(sync, {})).body;
  assert.deepEqual([imported, skippedUnrelated], [1, 1]);
  const count = await owner.get(`/outbound-emails/unread-count?counterpartyId=${id}`);
  assert.equal(count.body.unread, 1);

  const employee = await owner.invite('employee');
  assert.equal((await employee.post(sync, { mailboxUserId: owner.userId })).status, 403);
});
