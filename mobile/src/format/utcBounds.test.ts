import { utcDayRange, utcMonthRange } from './utcBounds';

test.each([
  ['2028-02', '2028-02-01T00:00:00.000Z', '2028-02-29T23:59:59.999Z'],
  ['2026-12-26', '2026-12-01T00:00:00.000Z', '2026-12-31T23:59:59.999Z'],
  ['2026-00', undefined, undefined],
  ['', undefined, undefined],
])('the bounds of month "%s"', (month, from, to) => {
  expect(utcMonthRange(month)).toEqual({ from, to });
});

test('an empty day sets no bound', () => {
  expect(utcDayRange('', '2026-05-10')).toEqual({ to: '2026-05-10T23:59:59.999Z' });
});
