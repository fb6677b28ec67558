/*
 * Checks the addresses of the integration reads and that a delete resolves to nothing. The
 * functions are imported through the folder's index, so its re-export is exercised too.
 */
import { fakeBackend } from '@test/fakeBackend';
import {
  deleteMoyskladConnection,
  getSberOAuthAuthorizeUrl,
  listBankConnections,
  listIntegrationSyncRuns,
  listMoyskladConnections,
} from '.';

// An empty legal entity id must give the same address as none at all, with no dangling parameter.
test.each<[string, () => Promise<unknown>]>([
  ['/integration/sync/runs?limit=15', () => listIntegrationSyncRuns()],
  ['/integration/bank-connections', () => listBankConnections()],
  ['/integration/bank-connections?legalEntityId=le', () => listBankConnections('le')],
  ['/integration/moysklad-connections', () => listMoyskladConnections('')],
  ['/integration/sber/oauth/authorize-url?connectionId=c', () => getSberOAuthAuthorizeUrl('c')],
])('requests %s', async (path, send) => {
  const calls = fakeBackend(() => ({ body: [] }));
  await send();
  expect(calls).toMatchObject([{ method: 'GET', path }]);
});

test('a deleted connection leaves no response', async () => {
  fakeBackend(() => ({ body: { ok: true } }));
  // The backend did send a body, so undefined shows that the function drops it.
  expect(await deleteMoyskladConnection('1')).toBeUndefined();
});
