import { requestOf } from '@test/requestOf';
import {
  createBindCode,
  createNegotiationReview,
  fetchCommInbox,
  fetchContactThreads,
  markThreadRead,
  sendThreadMessage,
  testTelegramConnection,
} from './commApi';

test.each([
  ['GET /crm/communications/inbox', () => fetchCommInbox(), undefined],
  ['GET /crm/communications/contacts/1/threads', () => fetchContactThreads('1'), undefined],
  [
    'GET /crm/communications/contacts/1/threads?channel=max',
    () => fetchContactThreads('1', 'max'),
    undefined,
  ],
  [
    'POST /crm/communications/threads/1/messages',
    () => sendThreadMessage('1', 'Привет'),
    { body: 'Привет' },
  ],
  ['POST /crm/communications/threads/1/read', () => markThreadRead('1'), undefined],
  ['POST /crm/communications/contacts/1/bind-code', () => createBindCode('1'), undefined],
  ['POST /crm/contacts/1/negotiation-reviews', () => createNegotiationReview('1'), {}],
  ['POST /company/settings/messenger/telegram/test', () => testTelegramConnection(), undefined],
])('%s', async (request, send, body) => {
  expect(await requestOf(send)).toEqual([request, body]);
});
