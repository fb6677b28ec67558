import type { MessengerChannel, MessengerMessage } from '@/api/commApi';
import { formatCallDuration, formatDeliveryStatus, messageText } from './commLabels';

const photo = { kind: 'photo' };

test.each<[MessengerChannel, Partial<MessengerMessage>, string]>([
  ['telegram', { body: 'Да', clientDeletedAt: '2026-01-01' }, 'удалено у клиента'],
  ['max', { attachments: [photo, photo] }, 'вложение (файл недоступен для копирования)'],
  ['max', { attachments: [photo, { ...photo, companyFileId: 'f1' }] }, '[вложение: photo]'],
  ['max', { body: 'Фото', attachments: [photo] }, 'Фото'],
  ['telegram', { attachments: [{ kind: '' }] }, '[вложение: file]'],
  ['telegram', { body: null, attachments: null }, '—'],
])('a %s message %j', (channel, message, text) =>
  expect(messageText(channel, message as MessengerMessage).text).toBe(text),
);

test.each<[MessengerChannel, string | null, string]>([
  ['max', 'delivered', 'получено'],
  ['max', 'read', 'read'],
  ['max', null, ''],
  ['telegram', 'delivered', 'delivered'],
])('delivery status on %s: %s', (channel, status, label) =>
  expect(formatDeliveryStatus(channel, status)).toBe(label),
);

test.each([
  [null, '—'],
  [0, '0:00'],
  [61, '1:01'],
  [6005, '100:05'],
])('a call of %s seconds', (seconds, text) => expect(formatCallDuration(seconds)).toBe(text));
