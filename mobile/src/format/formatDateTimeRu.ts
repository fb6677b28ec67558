import { formatLocalDateRu, formatLocalHm, twoDigits } from './localDate';

/** DD.MM.YYYY, HH:MM:SS in the device's time zone; a text that is no date is shown as it came. */
export function formatDateTimeRu(value: string): string {
  const date = new Date(value);
  if (Number.isNaN(date.getTime())) return value;
  return `${formatLocalDateRu(date)}, ${formatLocalHm(date)}:${twoDigits(date.getSeconds())}`;
}
