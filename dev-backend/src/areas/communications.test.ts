import assert from 'node:assert/strict';
import { test } from 'node:test';
import { signUp } from '../testing';
import { BLANK_CONTACT, type Contact, crmContacts } from './crm/records';

const BASE = '/crm/communications';

async function ownerWithLead() {
  const owner = await signUp();
  const lead = crmContacts
    .of({ id: owner.companyId })
    .insert({ ...BLANK_CONTACT, name: 'Андрей Мельников', phone: '+7 900 111-22-33' } as Contact);
  return { owner, crmContactId: lead.id };
}

test('a chat leaves the inbox when it is bound, by hand or by a code', async () => {
  const { owner, crmContactId } = await ownerWithLead();
  await owner.post('/dev/incoming-message', { chatId: '1', name: 'Андрей', text: 'Добрый день' });
  await owner.post('/dev/incoming-message', { chatId: '2', name: 'Ольга', text: 'Добрый день' });
  const candidates = (await owner.get(`${BASE}/contacts/${crmContactId}/bind-candidates`)).body;
  assert.equal(candidates.length, 1);

  const bind = `${BASE}/threads/${candidates[0].thread.id}/bind`;
  const reader = await owner.invite('employee', { crm: { read: true, write: false } });
  assert.equal((await reader.post(bind, { crmContactId })).status, 403);
  assert.equal((await owner.post(bind, { crmContactId: 'опечатка' })).status, 404);
  await owner.post(bind, { crmContactId });
  const { code } = (await owner.post(`${BASE}/contacts/${crmContactId}/bind-code`)).body;
  await owner.post('/dev/incoming-message', { chatId: '2', text: `/start ${code}` });

  assert.deepEqual((await owner.get(`${BASE}/inbox`)).body, { items: [], unreadTotal: 0 });
  assert.equal((await owner.get(`${BASE}/contacts/${crmContactId}/threads`)).body.length, 2);
});

test('a call needs an active line, and its transcript arrives with time', async (t) => {
  const { owner, crmContactId } = await ownerWithLead();
  t.mock.timers.enable({ apis: ['Date'], now: Date.now() });
  const dial = () => owner.post('/telephony/calls/click-to-call', { crmContactId });
  await owner.patch('/telephony/settings', { status: 'active' });
  await owner.post('/telephony/lines/provision', { setDefault: true });
  assert.equal((await dial()).status, 400);

  t.mock.timers.tick(3_000);
  const { id, toE164 } = (await dial()).body;
  assert.equal(toE164, '+79001112233');
  const detail = async () => (await owner.get(`/telephony/calls/${id}`)).body;
  assert.equal((await detail()).transcript, null);
  t.mock.timers.tick(5_000);
  assert.equal((await detail()).transcript.status, 'ready');
});
