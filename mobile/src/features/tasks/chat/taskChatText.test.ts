import { formatVoiceDuration } from '@/format/formatVoiceDuration';
import { linkifyChatText } from './linkifyChatText';
import { displayTaskMessageBody, displayUploadFileName } from './taskChatText';

const asLatin1 = (text: string) => String.fromCharCode(...new TextEncoder().encode(text).values());

test.each([
  [asLatin1('Смета дома.pdf'), 'Смета дома.pdf'],
  [' Смета.pdf ', 'Смета.pdf'],
  ['plan.pdf', 'plan.pdf'],
  ['café.pdf', 'café.pdf'],
  [asLatin1('ёлка.png').slice(0, -5), asLatin1('ёлка.png').slice(0, -5)],
  [undefined, ''],
])('the file name %j is shown as %j', (name, shown) => {
  expect(displayUploadFileName(name)).toBe(shown);
});

test.each([
  ['Вложение: 7f3a.bin', asLatin1('Акт.pdf'), 'Вложение: Акт.pdf'],
  ['Фотоотчёт: 3 файла', 'двор.jpg', 'Фотоотчёт: двор.jpg'],
  [' Вложение: 7f3a.bin', undefined, 'Вложение: 7f3a.bin'],
  ['Смотри Вложение: там цены', 'Акт.pdf', 'Смотри Вложение: там цены'],
])('the body %j with the file %j reads %j', (body, fileName, shown) => {
  expect(displayTaskMessageBody(body, fileName)).toBe(shown);
});

const shownAs = (text: string) =>
  linkifyChatText(text).map(({ type, value }) => (type === 'link' ? `[${value}]` : value));

test.each([
  ['см. https://site.ru/a?b=1).', ['см. ', '[https://site.ru/a?b=1]', ').']],
  ['HTTPS://SITE.RU и http://b.ru/x', ['[https://site.ru/]', ' и ', '[http://b.ru/x]']],
  ['ftp://site.ru, http:// и всё', ['ftp://site.ru, http:// и всё']],
  ['плохой http://[1 адрес', ['плохой ', 'http://[1', ' адрес']],
  ['', []],
])('links in %j', (text, pieces) => {
  expect(shownAs(text)).toEqual(pieces);
});

test.each([
  [0, '0:00'],
  [59_499, '0:59'],
  [59_500, '1:00'],
  [3_725_000, '62:05'],
  [-1, ''],
  [undefined, ''],
])('a length of %p ms is %j', (ms, text) => {
  expect(formatVoiceDuration(ms)).toBe(text);
});
