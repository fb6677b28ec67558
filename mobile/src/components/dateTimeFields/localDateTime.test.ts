import {
  boundDate,
  formatDateRuDisplay,
  formatDateTimeRuShort,
  formatLocalDateTimeDraft,
  formatLocalHm,
  formatLocalYmd,
  parseHmToLocalDate,
  parseLocalDateTimeDraft,
  parseYmdToLocalDate,
} from './localDateTime';

const NOW = new Date(2026, 4, 14, 16, 20);

beforeEach(() => {
  jest.useFakeTimers({ now: NOW });
});
afterEach(() => {
  jest.useRealTimers();
});

test.each([
  ['2025-12-31', '31.12.2025'],
  [' 2025-03-01 ', '01.03.2025'],
  ['2024-02-29', '29.02.2024'],
  ['2025-02-29', null],
  ['2025-13-01', null],
  ['2025-01-00', null],
  ['0050-01-01', null],
  ['2025-3-1', null],
  ['', null],
])('the date text %p is shown as %p', (text, shown) => {
  const date = parseYmdToLocalDate(text);
  expect(date && formatLocalYmd(date)).toBe(shown && text.trim());
  expect(formatDateRuDisplay(text)).toBe(shown ?? text);
});

test('every day of a year reads back as itself', () => {
  for (let day = 0; day < 366; day++) {
    const text = formatLocalYmd(new Date(2026, 0, 1 + day, 12));
    expect(formatLocalYmd(parseYmdToLocalDate(text) ?? NOW)).toBe(text);
  }
});

test.each([
  ['7:05', '07:05'],
  ['24:00', '23:00'],
  ['12:75', '12:59'],
  ['7:5', null],
  ['07-30', null],
])('the time text %p reads as %p', (text, time) => {
  const date = parseHmToLocalDate(text);
  expect(date && formatLocalHm(date)).toBe(time);
});

test.each([
  ['2026-05-10T18:00', '10.05.2026, 18:00'],
  ['2025-03-01T24:61', '01.03.2025, 23:59'],
  ['2025-03-01T08:15:30', '01.03.2025, 08:15'],
  ['2025-03-01', '01.03.2025, 09:00'],
  [new Date(2026, 4, 10, 18, 5).toISOString(), '10.05.2026, 18:05'],
  ['2025-02-30T10:00', '14.05.2026, 16:20'],
  ['2025-02-30', '14.05.2026, 16:20'],
  ['завтра', '14.05.2026, 16:20'],
])('the draft %p is shown as %s', (text, shown) => {
  expect(formatDateTimeRuShort(text)).toBe(shown);
});

test('a draft drops the seconds', () => {
  expect(formatLocalDateTimeDraft(parseLocalDateTimeDraft('2025-03-01T08:15:30'))).toBe(
    '2025-03-01T08:15',
  );
});

test('the maximum holds where the bounds contradict each other', () => {
  const [early, late] = [new Date(2026, 0, 1), new Date(2026, 5, 1)];
  expect(boundDate(NOW, late)).toBe(late);
  expect(boundDate(NOW, undefined, early)).toBe(early);
  expect(boundDate(NOW, late, early)).toBe(early);
});
