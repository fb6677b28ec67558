import { classifyPreviewKind, decodeUtf8Text, extensionFromFileName } from './fileKinds';
import { sanitizeFileName } from './sanitizeFileName';

test.each([
  ['C:\\Users\\x\\Отчёт: май?.pdf', 'Отчёт_ май_.pdf'],
  ['Счёт №5 (копия).pdf', 'Счёт _5 _копия_.pdf'],
  ['résumé.pdf', 'r_sum_.pdf'],
  ['a??b##c', 'a__b_c'],
  ['первая\tстрока\r\nвторая.txt', 'первая строка вторая.txt'],
  ['../../shared_prefs/session.xml', 'session.xml'],
  ['dir/', 'file'],
  ['..', 'file'],
  ['  ', 'file'],
  [null, 'file'],
  [`${'x'.repeat(250)}.pdf`, `${'x'.repeat(196)}.pdf`],
  [`${'я'.repeat(200)}.pdf`, `${'я'.repeat(125)}.pdf`],
  [`а.${'я'.repeat(200)}`, `а.${'я'.repeat(126)}`],
  [`.${'x'.repeat(250)}`, `.${'x'.repeat(199)}`],
])('the file %j is stored as %j', (name, stored) => {
  expect(sanitizeFileName(name)).toBe(stored);
});

test.each([
  ['text/plain; charset=utf-8', 'данные', 'text'],
  ['APPLICATION/PDF', 'договор', 'pdf'],
  ['application/octet-stream', 'договор.PDF', 'pdf'],
  ['image/svg+xml', 'схема', 'image'],
  [null, 'photo.png', 'unsupported'],
  ['application/octet-stream', 'server.log', 'text'],
  [null, '.env', 'text'],
  ['application/zip', 'archive.tar.gz', 'unsupported'],
])('type %j and name %j are shown as %s', (type, name, kind) => {
  expect(classifyPreviewKind(type, name)).toBe(kind);
});

test('the extension belongs to the last part of a path', () => {
  expect(extensionFromFileName('v1.2/README')).toBe('');
  expect(extensionFromFileName(' C:\\a.b\\Отчёт.XLSX ')).toBe('xlsx');
});

test('a text longer than the limit is cut and says how long it was', () => {
  const bytes = new TextEncoder().encode('абвгд').buffer;
  expect(decodeUtf8Text(bytes, 5)).toBe('абвгд');
  expect(decodeUtf8Text(bytes, 4)).toBe('абвг\n\n… обрезано (5 символов)');
});
