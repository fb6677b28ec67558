import { fakeBackend } from '@test/fakeBackend';
import { listMarketplaceMappings, listMarketplaceOrders } from './marketplaceApi';

test.each<[string, () => Promise<unknown>]>([
  ['/marketplace/orders?limit=100', () => listMarketplaceOrders()],
  ['/marketplace/mappings', () => listMarketplaceMappings()],
  ['/marketplace/mappings?marketplace=ozon', () => listMarketplaceMappings('ozon')],
])('requests %s', async (path, send) => {
  const calls = fakeBackend(() => ({ body: [] }));
  await send();
  expect(calls).toMatchObject([{ method: 'GET', path }]);
});
