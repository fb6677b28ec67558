import { toIsoLocal } from '@/format/moneyUtils';

export type MoneyPreset = 'today' | 'week' | 'month' | 'year';

/** On the calendar of the device. */
export function moneyPeriodOf(preset: MoneyPreset, now = new Date()) {
  const [year, month, day] = [now.getFullYear(), now.getMonth(), now.getDate()];
  const from = {
    today: now,
    week: new Date(year, month, day - 7),
    // The same day a month ago; where that month is shorter, the days over run into the next one.
    month: new Date(year, month - 1, day),
    year: new Date(year, 0, 1),
  }[preset];
  return { from: toIsoLocal(from), to: toIsoLocal(now) };
}
