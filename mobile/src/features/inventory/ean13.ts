// The tables of ISO/IEC 15420. Set C is set A inverted, and set B is set C mirrored.
const SET_A =
  '0001101 0011001 0010011 0111101 0100011 0110001 0101111 0111011 0110111 0001011'.split(' ');
const SET_B =
  '0100111 0110011 0011011 0100001 0011101 0111001 0000101 0010001 0001001 0010111'.split(' ');
const SET_C =
  '1110010 1100110 1101100 1000010 1011100 1001110 1010000 1000100 1001000 1110100'.split(' ');
/** The first digit has no bars: it chooses the sets of the left half. */
const PARITY = 'AAAAAA AABABB AABBAB AABBBA ABAABB ABBAAB ABBBAA ABABAB ABABBA ABBABA'.split(' ');

export const EAN13_MODULES = 95;

/** Twelve digits get their check digit; that of thirteen is not verified. */
export function normalizeEan13(value: unknown): string | null {
  const digits = String(value ?? '').replace(/\D/g, '');
  if (digits.length === 13) return digits;
  if (digits.length !== 12) return null;
  const sum = [...digits].reduce((total, digit, i) => total + Number(digit) * (i % 2 ? 3 : 1), 0);
  return `${digits}${(10 - (sum % 10)) % 10}`;
}

/** True for each dark module, from left to right. */
export function ean13ToModules(code: string): boolean[] | null {
  if (!/^\d{13}$/.test(code)) return null;
  const [first = 0, ...digits] = [...code].map(Number);
  const left = digits
    .slice(0, 6)
    .map((digit, i) => (PARITY[first]?.[i] === 'A' ? SET_A : SET_B)[digit]);
  const right = digits.slice(6).map((digit) => SET_C[digit]);
  return [...`101${left.join('')}01010${right.join('')}101`].map((module) => module === '1');
}
