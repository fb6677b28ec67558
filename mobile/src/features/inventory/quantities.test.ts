import { formatQty, readTypedNumber } from './quantities';

test.each([
  ['1234.5', '1\u00a0234,5'],
  ['2,50', '2,5'],
  ['0.123456', '0,1235'],
  ['12 шт', '12'],
  ['abc', 'abc'],
  ['', ''],
  [null, '0'],
])('formatQty(%p) is %p', (value, text) => expect(formatQty(value)).toBe(text));

test.each([
  ['2,5', 2.5],
  ['12 шт', 12],
  ['1 250', 1250],
  [formatQty(1250000.5), 1250000.5],
  ['-3', -3],
  ['0,00001', 0],
  ['шт', Number.NaN],
  ['', Number.NaN],
  ['1e999', Number.NaN],
])('the typed %p is %p', (text, number) => expect(readTypedNumber(text)).toBe(number));
