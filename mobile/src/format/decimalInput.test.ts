/*
 * Checks that typed decimals are read with a comma, a point or grouping spaces, and that stored
 * numbers return to the field with a comma.
 */
import { decimalToInput, readDecimal } from './decimalInput';

test.each([
  ['1,5', 1.5],
  ['1 250', 1250],
  ['1\u00a0250.75', 1250.75],
  ['-0,5', -0.5],
  ['  ', null],
])('reads %j', (text, number) => expect(readDecimal(text)).toBe(number));

// Number() would read '0x10' as 16, so plain conversion is not enough here.
test.each(['12 шт', '1,2,3', '0x10', '-'])('refuses %j', (text) =>
  expect(() => readDecimal(text, 'Неверная цена')).toThrow('Неверная цена'),
);

test('a stored zero stays in the field, a missing value leaves it empty', () =>
  expect([0, '1.500', null].map(decimalToInput)).toEqual(['0', '1,5', '']));
