import { requestOf } from '@test/requestOf';
import { sendHttp } from '@/lib/http';
import {
  getCorrespondenceUnreadCount,
  listOutboundEmails,
  stageOutboundEmailAttachment,
} from './companyMailApi';
import { syncUserMailInbound } from './userMailSettingsApi';

test.each([
  [
    'POST /outbound-emails/staging-attachments',
    () => stageOutboundEmailAttachment({ uri: 'file:///a', name: 'a.bin' }),
    [['file', { uri: 'file:///a', name: 'a.bin', type: 'application/octet-stream' }]],
  ],
  ['POST /users/me/mail-settings/sync-inbound', () => syncUserMailInbound(), {}],
  [
    'POST /users/me/mail-settings/sync-inbound',
    () => syncUserMailInbound({ mailboxUserId: 'u' }),
    { mailboxUserId: 'u' },
  ],
])('%s', async (request, send, body) => {
  expect(await requestOf(send)).toEqual([request, body]);
});

test.each([
  ['GET /outbound-emails', () => listOutboundEmails({})],
  [
    'GET /outbound-emails?dealId=d&direction=inbound&limit=60',
    () => listOutboundEmails({ limit: 60, direction: 'inbound', crmContactId: null, dealId: 'd' }),
  ],
  [
    'GET /outbound-emails/unread-count?projectId=p',
    () => getCorrespondenceUnreadCount({ projectId: 'p' }),
  ],
])('%s goes past every cache', async (request, send) => {
  expect(await requestOf(send)).toEqual([request, undefined]);
  expect(sendHttp).toHaveBeenCalledWith(
    expect.anything(),
    expect.objectContaining({ cache: 'no-store' }),
  );
});
