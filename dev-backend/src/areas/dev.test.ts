import assert from 'node:assert/strict';
import { test } from 'node:test';
import { signUp } from '../testing';
import { threads } from './communications/records';

test('incoming messages share a thread per chat and channel', async () => {
  const owner = await signUp();
  for (const channel of ['telegram', 'telegram', 'max']) {
    await owner.post('/dev/incoming-message', { channel, chatId: '42', text: 'Добрый день' });
  }
  const unread = threads
    .of({ id: owner.companyId })
    .all()
    .map(({ unreadCount }) => unreadCount);
  assert.deepEqual(unread, [2, 1]);
});

test('an incoming call finds its contact however the number is written', async () => {
  const owner = await signUp();
  const contact = await owner.post('/crm/contacts', { name: 'Ирина', phone: '8 (916) 772-40-15' });
  const callFrom = async (from: string) => (await owner.post('/dev/incoming-call', { from })).body;
  assert.equal((await callFrom('+79167724015')).crmContactId, contact.body.id);
  assert.equal((await callFrom('+79160000000')).crmContactId, null);
});
