/*
 * Checks the requests of the fiscal calls: default limits, a blank legal entity, and the POST used
 * for a change.
 */
import { fakeBackend } from '@test/fakeBackend';
import {
  listFiscalConnections,
  listFiscalReceipts,
  listFiscalWebhookAudit,
  patchFiscalConnection,
} from './fiscalApi';

test.each<[string, () => Promise<unknown>, object]>([
  ['receipts', () => listFiscalReceipts(), { path: '/fiscal/receipts?limit=100' }],
  ['webhooks', () => listFiscalWebhookAudit(), { path: '/fiscal/webhook-audit?limit=100' }],
  ['every connection', () => listFiscalConnections(''), { path: '/fiscal/connections' }],
  [
    'a connection is changed by a POST',
    () => patchFiscalConnection('c', { status: 'disabled' }),
    { method: 'POST', path: '/fiscal/connections/c', body: { status: 'disabled' } },
  ],
])('%s', async (_, send, request) => {
  // An empty object is enough as a reply, since the assertions look only at the recorded request.
  const calls = fakeBackend(() => ({}));
  await send();
  // Matches the listed fields only, but requires exactly one call.
  expect(calls).toMatchObject([request]);
});
