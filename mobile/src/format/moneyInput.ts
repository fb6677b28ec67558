/** Rewrites the text of an amount field at each keystroke: 1 234 567,89. */
export function formatMoneyInput(text: string | null | undefined): string {
  const typed = (text ?? '').replace(/\s/g, '');
  if (!typed) return '';
  const minus = typed.startsWith('-') ? '-' : '';
  const [whole = '', fraction] = typed.replace(/[^\d.,]/g, '').split(/[.,]/);
  const grouped = (whole || '0').replace(/^0+(?=\d)/, '').replace(/\B(?=(\d{3})+$)/g, ' ');
  return minus + grouped + (fraction === undefined ? '' : `,${fraction.slice(0, 2)}`);
}

const DECIMAL = /^[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?$/i;

/** The number behind an amount field; NaN when there is none. */
export function parseMoneyInput(value: string | number | null | undefined): number {
  if (typeof value === 'number') return Number.isFinite(value) ? value : Number.NaN;
  const text = (value ?? '').replace(/\s/g, '').replace(',', '.');
  const number = DECIMAL.test(text) ? Number(text) : Number.NaN;
  return Number.isFinite(number) ? number : Number.NaN;
}
