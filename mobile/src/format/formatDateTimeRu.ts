import { formatLocalMinuteRu, twoDigits } from './localDate';

type Timestamp = string | null | undefined;

/** DD.MM.YYYY, HH:MM by the device's clock; `otherwise` is returned for an invalid date. */
export function formatMinuteRu(value: Timestamp, otherwise = '—'): string {
  const date = new Date(value ?? '');
  return Number.isNaN(date.getTime()) ? otherwise : formatLocalMinuteRu(date);
}

/** The same with the seconds. */
export function formatDateTimeRu(value: Timestamp, otherwise = '—'): string {
  const date = new Date(value ?? '');
  return Number.isNaN(date.getTime())
    ? otherwise
    : `${formatLocalMinuteRu(date)}:${twoDigits(date.getSeconds())}`;
}
