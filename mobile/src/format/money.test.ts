/*
 * Pins down the money helpers: rewriting an amount while it is typed, reading it back as a number,
 * showing it in three forms, and working out margins and percentages. Codes and imported
 * descriptions are covered too. Several tables put one input through more than one function, so
 * that their different answers to empty or unreadable values stand side by side.
 */
import { formatMoneyNumber } from './formatMoneyNumber';
import { fmtMarginFromIncomeExpense, fmtMoney, fmtPct, trafficDotColor } from './moneyFormat';
import { formatMoneyInput, parseMoneyInput } from './moneyInput';
import { formatMoneyRuRub, importDescriptionToApi, prettyType } from './moneyUtils';

// The first comma or point ends the whole part, and what follows a second one is dropped:
// '12.345,6' splits into 12, 345 and 6, and 345 is cut to two digits, which gives '12,34'.
test.each([
  ['', ''],
  ['   ', ''],
  ['1234567', '1 234 567'],
  ['1234.5', '1 234,5'],
  ['1234,567', '1 234,56'],
  [',5', '0,5'],
  ['5,', '5,'],
  ['1,2,3', '1,2'],
  ['12.345,6', '12,34'],
  ['--5', '-5'],
  ['5-', '5'],
  ['-', '-0'],
  ['-05', '-5'],
  ['0001', '1'],
  ['000', '0'],
  ['x', '0'],
  ['500000.00', '500 000,00'],
  ['-100.5', '-100,5'],
])('the amount field turns "%s" into "%s" and then leaves it alone', (typed, shown) => {
  expect(formatMoneyInput(typed)).toBe(shown);
  // The field gets its own output back at the next keystroke, so a second pass must change
  // nothing.
  expect(formatMoneyInput(shown)).toBe(shown);
});

// Only the first comma becomes a point, so '1,234,5' turns into '1.234,5' and is refused. '5,'
// becomes '5.', which is allowed while the user is still typing.
test.each([
  ['1 234,56', 1234.56],
  ['1\u00a0234,56', 1234.56],
  ['-1 000,5', -1000.5],
  ['5,', 5],
  [15, 15],
  ['  ', Number.NaN],
  [null, Number.NaN],
  ['1,234,5', Number.NaN],
  ['0x10', Number.NaN],
  [Number.POSITIVE_INFINITY, Number.NaN],
])('the amount %p is sent as %p', (typed, sent) => {
  // toBe compares with Object.is, so an expected NaN matches NaN.
  expect(parseMoneyInput(typed)).toBe(sent);
});

// An absent amount is zero in the first two forms and a dash on the dashboard, which also returns
// unreadable text as it came. -0.0001 rounds to '-0' and must lose its minus.
test.each([
  // value, plain number, with the currency, the dashboard's form
  [1234.5, '1 234,5', '1 234,5 ₽', '1.234,5 руб'],
  ['1500.00', '1 500', '1 500 ₽', '1.500 руб'],
  [1234567.899, '1 234 567,9', '1 234 567,9 ₽', '1.234.567,9 руб'],
  [-2000, '-2 000', '-2 000 ₽', '-2.000 руб'],
  [-0.0001, '0', '0 ₽', '0 руб'],
  [null, '0', '0 ₽', '—'],
  ['', '0', '0 ₽', '—'],
  ['abc', '—', '—', 'abc'],
])('the amount %p is shown in three forms', (value, number, rub, dashboard) => {
  expect(formatMoneyNumber(value)).toBe(number);
  expect(formatMoneyRuRub(value)).toBe(rub);
  expect(fmtMoney(value)).toBe(dashboard);
});

test('the number of decimals is the caller’s', () => {
  expect([0, 2, 3].map((digits) => formatMoneyNumber(1.2346, digits))).toEqual([
    '1',
    '1,23',
    '1,235',
  ]);
});

// (1000 - 250) / 1000 is 75 %. With an income of 0 there is nothing to divide by, so a dash is
// shown.
test.each([
  [1000, 250, '75 %'],
  [3, 2, '33,3 %'],
  ['1000', '1250', '-25 %'],
  [0, 5, '—'],
  [100, undefined, '—'],
])('the margin of %p with expenses of %p is %s', (income, expense, margin) => {
  expect(fmtMarginFromIncomeExpense(income, expense)).toBe(margin);
});

test('percentages and codes', () => {
  expect([12.345, 7, '', 'x'].map(fmtPct)).toEqual(['12.3', '7', '—', '—']);
  // 'constructor' is a name that every plain object inherits; it must come back as an unknown code
  // and not find a label.
  expect(['income', 'Income', null, 'constructor'].map(prettyType)).toEqual([
    'Приход',
    'Income',
    '—',
    'constructor',
  ]);
  expect(trafficDotColor('toString')).toBe('#94a3b8');
});

test('whatever a statement held as description becomes text or nothing', () => {
  // An object that contains itself makes JSON.stringify throw, and the expected result is then
  // null.
  const circular: Record<string, unknown> = {};
  circular.self = circular;
  expect(
    [undefined, '', ' a ', 12.5, Number.NaN, false, { a: 1 }, circular].map(importDescriptionToApi),
  ).toEqual([null, null, ' a ', '12.5', 'null', 'false', '{"a":1}', null]);
});
