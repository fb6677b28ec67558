const formatters = new Map<number, Intl.NumberFormat>();

/** The ru-RU number. Formatters are slow to create and lists call this often, so they are cached. */
export function formatNumberRu(value: number, maximumFractionDigits: number): string {
  let formatter = formatters.get(maximumFractionDigits);
  if (!formatter) {
    formatter = new Intl.NumberFormat('ru-RU', { maximumFractionDigits });
    formatters.set(maximumFractionDigits, formatter);
  }
  const text = formatter.format(value);
  // What is left of a sum of fractions may be a hair below zero.
  return text === '-0' ? '0' : text;
}

export type MoneyValue = number | string | null | undefined;

/** 1 234,5 with plain spaces. */
export function formatMoneyNumber(value: MoneyValue, maximumFractionDigits = 2): string {
  const number = Number(value ?? 0);
  if (!Number.isFinite(number)) return '—';
  return formatNumberRu(number, maximumFractionDigits).replace(/\s/g, ' ');
}
