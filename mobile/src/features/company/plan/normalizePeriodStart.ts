import type { PeriodType } from '@/api/moneyPlanApi';
import { formatLocalYmd } from '@/format/localDate';

/** The first day of the period that holds the date. It counts in UTC, so no time zone shifts it. */
export function normalizePeriodStart(type: PeriodType, dateText: string): string {
  const today = formatLocalYmd(new Date());
  const date = new Date(`${dateText.slice(0, 10) || today}T00:00:00.000Z`);
  if (Number.isNaN(date.getTime())) return today;
  if (type === 'week') date.setUTCDate(date.getUTCDate() - ((date.getUTCDay() + 6) % 7));
  const day = date.toISOString().slice(0, 10);
  if (type === 'day' || type === 'week') return day;
  return type === 'month' ? `${day.slice(0, 7)}-01` : `${day.slice(0, 4)}-01-01`;
}
