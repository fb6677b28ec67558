/*
 * Formats amounts, margins and percentages for the dashboard and gives traffic levels their label
 * and colour. A dash stands for what is absent or cannot be worked out, except that `fmtMoney`
 * returns unreadable text unchanged.
 */
import { formatNumberRu, type MoneyValue } from './formatMoneyNumber';

export { formatMoneyNumber } from './formatMoneyNumber';

/**
 * Number() makes 0 of null and of '', so this has to be asked before converting, or a missing
 * value would look like a real zero.
 */
const isEmpty = (value: MoneyValue) => value === null || value === undefined || value === '';

/** The dashboard's own form, 1.234,57 руб. */
export function fmtMoney(value: MoneyValue): string {
  if (isEmpty(value)) return '—';
  const number = Number(value);
  if (!Number.isFinite(number)) return String(value);
  // The groups of the ru-RU format are parted by a no-break space, which \s matches: 1234.5 ends
  // as '1.234,5 руб'.
  return `${formatNumberRu(number, 2).replace(/\s/g, '.')} руб`;
}

export function fmtMarginFromIncomeExpense(income: MoneyValue, expense: MoneyValue): string {
  const earned = Number(income);
  const margin = ((earned - Number(expense)) / earned) * 100;
  return earned !== 0 && Number.isFinite(margin) ? `${formatNumberRu(margin, 1)} %` : '—';
}

export function fmtPct(value: MoneyValue): string {
  const number = isEmpty(value) ? Number.NaN : Number(value);
  // 12.345 becomes 123.45, is rounded to 123 and gives '12.3', with a point and without a percent
  // sign.
  return Number.isFinite(number) ? String(Math.round(number * 10) / 10) : '—';
}

const TRAFFIC_LABELS = { green: 'Зелёный', yellow: 'Жёлтый', red: 'Красный' };
const TRAFFIC_COLORS = { green: '#16a34a', yellow: '#f59e0b', red: '#dc2626' };

type TrafficLevel = keyof typeof TRAFFIC_LABELS;
/**
 * Looking at own keys only keeps a level such as 'toString' from passing as known.
 */
const isTrafficLevel = (level: unknown): level is TrafficLevel =>
  typeof level === 'string' && Object.hasOwn(TRAFFIC_LABELS, level);

export const trafficLabel = (level: string | null | undefined) =>
  isTrafficLevel(level) ? TRAFFIC_LABELS[level] : 'Нет данных';

export const trafficDotColor = (level: string | null | undefined) =>
  isTrafficLevel(level) ? TRAFFIC_COLORS[level] : '#94a3b8';
