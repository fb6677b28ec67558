import { formatLocalDateTimeRu } from './localDate';

/** DD.MM.YYYY, HH:MM:SS in the device's time zone; a text that is no date is shown as it came. */
export function formatDateTimeRu(value: string): string {
  const date = new Date(value);
  return Number.isNaN(date.getTime()) ? value : formatLocalDateTimeRu(date);
}
