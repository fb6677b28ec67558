import { ean13ToModules, normalizeEan13 } from './ean13';

test.each([
  ['212345678901', '2123456789010'],
  ['2-123456-789010', '2123456789010'],
  ['2123456789011', '2123456789011'],
  ['21234567', null],
  [undefined, null],
])('%p is normalised to %p', (value, code) => expect(normalizeEan13(value)).toBe(code));

test('a code is encoded with the parity of its first digit', () => {
  const left = '0001011 0100111 0110011 0010011 0111101 0011101';
  const right = '1100110 1101100 1000010 1011100 1001110 1000100';
  expect(ean13ToModules('5901234123457')?.map(Number).join('')).toBe(
    `101${left}01010${right}101`.replace(/ /g, ''),
  );
});
