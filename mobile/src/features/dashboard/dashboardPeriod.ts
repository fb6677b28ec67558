import type { PeriodType } from '@/api/moneyPlanApi';
import { formatLocalYmd } from '@/format/localDate';

export type DateRange = { from: string; to: string };

/** The dates of a preset chip; all are local days, YYYY-MM-DD. */
export function presetRange(periodType: PeriodType, today: string): DateRange {
  const [year = 0, month = 1, day = 1] = today.split('-').map(Number);
  const lastDayOfMonthBefore = new Date(year, month - 1, 0).getDate();
  const start = {
    day: new Date(year, month - 1, day),
    week: new Date(year, month - 1, day - 7),
    month: new Date(year, month - 2, Math.min(day, lastDayOfMonthBefore)),
    year: new Date(year, 0, 1),
  }[periodType];
  return { from: formatLocalYmd(start), to: today };
}
