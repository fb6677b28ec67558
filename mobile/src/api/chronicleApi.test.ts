import { requestOf } from '@test/requestOf';
import { fetchChronicle, fetchChronicleMe } from './chronicleApi';

test.each([
  ['GET /chronicle', () => fetchChronicle({})],
  [
    'GET /chronicle?userId=u1&limit=0&offset=0',
    () => fetchChronicle({ offset: 0, limit: 0, userId: 'u1', entityType: '' }),
  ],
  ['GET /chronicle/me?limit=30', () => fetchChronicleMe({ userId: 'u1', limit: 30 })],
])('%s', async (request, send) => {
  expect(await requestOf(send)).toEqual([request, undefined]);
});
