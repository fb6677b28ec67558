/*
 * Checks that a bare array, an object with items and one whose items are null are all read as
 * lists.
 */
import { fakeBackend } from '@test/fakeBackend';
import { getList, getPage } from './lists';

test.each([
  [['a'], { items: ['a'] }],
  [
    { items: ['a'], total: 7 },
    { items: ['a'], total: 7 },
  ],
  [{ items: null }, { items: [] }],
])('reads a list sent as %j', async (body, page) => {
  fakeBackend(() => ({ body }));
  // toEqual treats an undefined total as absent.
  expect(await getPage('/documents')).toEqual(page);
  expect(await getList('/documents')).toEqual(page.items);
});
