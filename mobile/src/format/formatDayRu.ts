/*
 * Turns a timestamp into the heading of its day by the device's calendar, comparing days as
 * YYYY-MM-DD text. Today can be passed in, which makes the result independent of the clock.
 */
import { formatLocalYmd } from './localDate';

const MONTHS =
  'января февраля марта апреля мая июня июля августа сентября октября ноября декабря'.split(' ');

/** "Сегодня", "Вчера" or the day, as the heading of one day's entries; empty for no date. */
export function formatDayRu(
  value: string | null | undefined,
  todayYmd = formatLocalYmd(new Date()),
): string {
  const date = new Date(value ?? '');
  if (Number.isNaN(date.getTime())) return '';
  // Noon without a zone is local time. A bare date would be read as midnight UTC, which is still
  // the day before in the Americas.
  const today = new Date(`${todayYmd}T12:00:00`);
  // Day 0 rolls back to the end of the previous month, so 1 March gives the last day of February.
  const yesterday = new Date(today.getFullYear(), today.getMonth(), today.getDate() - 1);
  const day = formatLocalYmd(date);
  if (day === todayYmd) return 'Сегодня';
  if (day === formatLocalYmd(yesterday)) return 'Вчера';
  const year = date.getFullYear() === today.getFullYear() ? '' : ` ${date.getFullYear()}`;
  return `${date.getDate()} ${MONTHS[date.getMonth()]}${year}`;
}
