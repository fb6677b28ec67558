import { caretIn } from './useFormattedInput';

// "|" is the caret.
test.each([
  ['52|00', '5 2|00'],
  ['5|00', '5|00'],
  ['1 23|4', '1 23|4'],
  ['1 2|34 567', '12|34 567'],
  ['500,|', '500,|'],
  ['|', '|'],
  ['1 23| 567', '123| 567'],
  ['1000|,00', '1 000|,00'],
  ['500 000,4|00', '500 000,4|0'],
  ['|,00', '0|,00'],
  ['0|500', '|500'],
  ['12.|345', '12,|34'],
])('behind %s the next digit is typed at %s', (typed, formatted) => {
  const [text, shown] = [typed.replace('|', ''), formatted.replace('|', '')];
  expect(caretIn(shown, text, typed.indexOf('|'))).toBe(formatted.indexOf('|'));
});
