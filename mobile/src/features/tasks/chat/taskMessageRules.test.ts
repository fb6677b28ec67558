import type { TaskMessage } from '@/api/tasksApi';
import { formatChatTime, formatMessageReadReceipt } from './taskChatTime';
import { canDeleteTaskMessage, canEditTaskMessage } from './taskMessageRules';

const NOW = new Date(2026, 4, 14, 16, 20);
const HOUR = 3_600_000;

beforeEach(() => {
  jest.useFakeTimers({ now: NOW });
});
afterEach(() => {
  jest.useRealTimers();
});

const message = (more: Partial<TaskMessage> = {}): TaskMessage => ({
  id: 'm',
  userId: 'me',
  body: 'Готово',
  createdAt: new Date(NOW.getTime() - HOUR).toISOString(),
  ...more,
});
const attached = (...kinds: string[]) =>
  message({ payload: { attachments: kinds.map((kind) => ({ kind })) } });
const old = (ms: number) => message({ createdAt: new Date(NOW.getTime() - ms).toISOString() });

const rights = { currentUserId: 'me', canWriteTasks: true, taskClosed: false };

test.each([
  ['own and fresh', message(), rights, true, true],
  ['just within a day', old(24 * HOUR), rights, true, true],
  ['a day old', old(24 * HOUR + 1000), rights, false, false],
  ['of no readable time', message({ createdAt: '' }), rights, false, false],
  ["somebody else's", message({ userId: 'you' }), rights, false, false],
  ['in a closed task', message(), { ...rights, taskClosed: true }, false, false],
  ['for a viewer', message(), { ...rights, canWriteTasks: false }, false, false],
  ['nobody signed in', message({ userId: '' }), { ...rights, currentUserId: '' }, false, false],
  ['a voice note', attached('Voice'), rights, false, true],
  ['a voice note with a photo', attached('voice', 'image'), rights, true, true],
])('%s', (_, one, context, mayEdit, mayDelete) => {
  expect([canEditTaskMessage(one, context), canDeleteTaskMessage(one, context)]).toEqual([
    mayEdit,
    mayDelete,
  ]);
});

test('a time on another day is shown with its date', () => {
  expect(formatChatTime(new Date(2026, 4, 14, 9, 5).toISOString())).toBe('09:05');
  expect(formatChatTime(new Date(2026, 2, 5, 9, 5).toISOString())).toBe('05.03 09:05');
  expect(formatChatTime('вчера')).toBe('');
});

test.each([
  [{}, 'Доставлено'],
  [{ readByOthers: true, readBy: [] }, 'Прочитано'],
  [
    {
      readBy: [
        { name: ' Анна ', readAt: new Date(2026, 4, 14, 9, 5).toISOString() },
        { name: '', readAt: '' },
      ],
    },
    'Прочитали: Анна · 09:05, Участник',
  ],
])('readers of %j', (read, text) => {
  expect(formatMessageReadReceipt(message(read))).toBe(text);
});
