import { decodeXml } from './xmlFileStart';

const DECLARATION = '<?xml version="1.0" encoding="windows-1251"?>';
const utf8 = (text: string) => [...new TextEncoder().encode(text)];

test.each([
  ['windows-1251', [0xa8, 0xe6, 0x20, 0xb9, 0xab, 0xc0, 0xff, 0xbb], 'Ёж №«Ая»'],
  ['UTF-8 under a wrong declaration', utf8('Ёж'), 'Ёж'],
  ['UTF-8 cut inside a letter', utf8('Ёж').slice(0, -1), 'Ё'],
])('a file in %s is readable', (_, bytes, text) => {
  expect(decodeXml(Uint8Array.from([...utf8(DECLARATION), ...bytes]))).toBe(DECLARATION + text);
});
