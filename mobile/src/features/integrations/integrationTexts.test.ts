import { queueHealthLine } from './banks/queueHealthLine';
import { parseSberOAuthFromUrl } from './banks/sberOAuthLink';
import { formatRunDuration, formatSyncRunSummary } from './integrationLabels';

test.each([
  ['app://x#sber_oauth=ok', { kind: 'ok' }],
  ['app://x?sber_oauth=okay', null],
  ['app://x?my_sber_oauth=ok', null],
  ['app://x?reason=no+money%21&sber_oauth=error', { kind: 'error', reason: 'no money!' }],
  ['app://x?sber_oauth=error&reason=', { kind: 'error', reason: null }],
  ['app://x?sber_oauth=error&reason=%E0%A4%A', { kind: 'error', reason: null }],
])('the link %s', (url, expected) => expect(parseSberOAuthFromUrl(url)).toEqual(expected));

test.each([
  [{ demo: true, applied: 3 }, 'Демо-прогон'],
  [{ transactionCount: 12, applied: 0, skippedDuplicate: 0 }, 'операций: 12, проведено: 0'],
  [{ skippedDuplicate: 2, watermarkIso: '2026-05-14' }, 'дубликатов: 2, watermark: 2026-05-14…'],
  [{ applied: '3' as never }, null],
])('the summary of %j', (cursor, text) => expect(formatSyncRunSummary(cursor)).toBe(text));

test.each([
  [59_400, '59 сек'],
  [59_500, '1 мин 0 сек'],
  [3_725_000, '62 мин 5 сек'],
  [-1, '—'],
])('a run of %d ms', (ms, text) => {
  expect(formatRunDuration(new Date(0).toISOString(), new Date(ms).toISOString())).toBe(text);
});

test.each([
  [undefined, /выключена/],
  [{ enabled: false, error: 'down' }, /сейчас недоступна/],
  [{ enabled: true, worker: null }, /нестабильно/],
  [{ enabled: true, worker: { configured: true } }, /временно недоступна/],
  [{ enabled: true, worker: { configured: true, ready: true } }, /включена и работает/],
])('queue health %j', (health, text) => expect(queueHealthLine(health, false).text).toMatch(text));
