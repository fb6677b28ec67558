import type { TaskMessage, TaskMessagePage } from '@/api/tasksApi';
import {
  clearTaskChatAttachmentUrlBroken,
  isPresignedUrlFresh,
  markTaskChatAttachmentUrlBroken,
  stabilizeTaskMessagesPage,
} from './taskChatAttachmentUrls';

const MIDNIGHT = Date.UTC(2026, 4, 14);

beforeEach(() => {
  jest.useFakeTimers({ now: MIDNIGHT });
});
afterEach(() => {
  jest.useRealTimers();
  clearTaskChatAttachmentUrlBroken();
});

const signed = (query: string) => `https://store.test/a.png?${query}`;
const at = (date: string, lasts: string) => signed(`X-Amz-Date=${date}&X-Amz-Expires=${lasts}`);
const until = (seconds: number) => signed(`Expires=${MIDNIGHT / 1000 + seconds}`);

test.each([
  [at('20260514T000000Z', '600'), 299, true],
  [at('20260514T000000Z', '600'), 300, false],
  [at('20260514t000000z', '600'), 0, true],
  [at('2026-05-14T00:00:00Z', '600'), 0, false],
  [at('20260514T000000Z', '0'), 0, false],
  [at('20260514T000000Z', 'час'), 0, false],
  [`${until(900)}&X-Amz-Date=20260514T000000Z`, 0, true],
  [until(301), 0, true],
  [until(300), 0, false],
  [signed('Expires=1000000000'), 0, false],
  [signed(''), 0, false],
  ['/files/a.png?Expires=9999999999', 0, false],
])('%s after %i s: fresh %p', (url, seconds, isFresh) => {
  jest.setSystemTime(MIDNIGHT + seconds * 1000);
  expect(isPresignedUrlFresh(url)).toBe(isFresh);
});

const photo = (url: string): TaskMessage => ({
  id: 'photo',
  userId: 'u',
  body: '',
  createdAt: '2026-05-13T10:00:00Z',
  payload: { attachments: [{ kind: 'image', fileKey: 'key', url }] },
});
const text = (more: Partial<TaskMessage> = {}): TaskMessage => ({
  id: 'text',
  userId: 'u',
  body: 'Готово',
  createdAt: '2026-05-13T11:00:00Z',
  ...more,
});
const page = (...items: TaskMessage[]): TaskMessagePage => ({ items, total: items.length });
const urlOf = ({ items }: TaskMessagePage) => items[0]?.payload?.attachments?.[0]?.url;

const cached = page(photo(until(900)), text());

test('a poll without news changes nothing, however the URLs are signed', () => {
  const fetched = page(photo(until(915)), text());
  expect(stabilizeTaskMessagesPage(fetched, cached)).toBe(cached);
  expect(stabilizeTaskMessagesPage(fetched, undefined)).toBe(fetched);
});

test('new messages arrive, and unchanged ones keep their identity', () => {
  const respond = text({ id: 'new', body: 'Спасибо' });
  const next = stabilizeTaskMessagesPage(page(photo(until(915)), text(), respond), cached);
  expect(next.items[0]).toBe(cached.items[0]);
  expect(next.items[1]).toBe(cached.items[1]);
  expect(next.items[2]).toBe(respond);

  // The oldest message has left the page.
  const moved = stabilizeTaskMessagesPage(page(text(), respond), next);
  expect(moved.items).toEqual([text(), respond]);
  expect(moved.items[0]).toBe(cached.items[1]);
});

test.each([
  { readByOthers: true },
  { readBy: [{ name: 'Анна', readAt: '2026-05-13T11:05:00Z' }] },
  { editedAt: '2026-05-13T11:05:00Z' },
])('%j shows at the next poll', (change) => {
  const next = stabilizeTaskMessagesPage(page(photo(until(915)), text(change)), cached);
  expect(next.items[1]).toMatchObject(change);
  expect(next.items[0]).toBe(cached.items[0]);
});

test('a URL is changed before it ends, and at once when it did not load', () => {
  const fetched = page(photo(until(915)), text());
  markTaskChatAttachmentUrlBroken('key');
  expect(urlOf(stabilizeTaskMessagesPage(fetched, cached))).toBe(until(915));
  clearTaskChatAttachmentUrlBroken('key');
  expect(urlOf(stabilizeTaskMessagesPage(fetched, cached))).toBe(until(900));
  jest.setSystemTime(MIDNIGHT + 600_000);
  expect(urlOf(stabilizeTaskMessagesPage(fetched, cached))).toBe(until(915));
});
