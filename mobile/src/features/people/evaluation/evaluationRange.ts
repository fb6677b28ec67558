import { type UtcRange, utcDayRange } from '@/format/utcBounds';

export type EvaluationPeriod = 'month' | 'day' | 'week' | 'period' | 'company';

/** Day, week and month are those of the device's calendar; picked dates are UTC days. */
export function evaluationRangeOf(
  period: EvaluationPeriod,
  today: string,
  picked: { from: string; to: string },
): UtcRange {
  if (period === 'company') return { from: undefined, to: undefined };
  if (period === 'period') return utcDayRange(picked.from, picked.to);
  const now = new Date(`${today}T12:00:00`);
  const [year, month, day] = [now.getFullYear(), now.getMonth(), now.getDate()];
  const between = (start: Date, end: Date) => ({
    from: start.toISOString(),
    to: new Date(end.getTime() - 1).toISOString(),
  });
  if (period === 'month') return between(new Date(year, month, 1), new Date(year, month + 1, 1));
  const first = period === 'week' ? day - ((now.getDay() + 6) % 7) : day;
  const length = period === 'week' ? 7 : 1;
  return between(new Date(year, month, first), new Date(year, month, first + length));
}
