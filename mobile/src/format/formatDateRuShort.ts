import { formatLocalDateRu } from './localDate';

const STARTS_WITH_YMD = /^(\d{4})-(\d{2})-(\d{2})/;

/** DD.MM.YYYY. The day that the text names is the day shown, whatever the time zone. */
export function formatDateRuShort(value: string | null | undefined): string {
  if (!value) return '—';
  const text = value.trim();
  const ymd = STARTS_WITH_YMD.exec(text);
  if (ymd) return `${ymd[3]}.${ymd[2]}.${ymd[1]}`;
  const date = new Date(text);
  return Number.isNaN(date.getTime()) ? '—' : formatLocalDateRu(date);
}
