import {
  formatLocalDateRu,
  formatLocalHm,
  formatLocalMinuteRu,
  formatLocalYmd,
} from '@/format/localDate';

export { formatLocalHm, formatLocalYmd } from '@/format/localDate';

const YMD = /^(\d{4})-(\d{2})-(\d{2})$/;
const HM = /^(\d{1,2}):(\d{2})$/;
const DRAFT_TIME = /^T(\d{2}):(\d{2})(?::(\d{2}))?$/;

/** Noon of that day, so that no change to or from summer time can move it to another one. */
export function parseYmdToLocalDate(text: string): Date | null {
  const [, year, month, day] = YMD.exec(text.trim())?.map(Number) ?? [];
  if (year === undefined || month === undefined || day === undefined) return null;
  const date = new Date(year, month - 1, day, 12);
  const exists =
    date.getFullYear() === year && date.getMonth() === month - 1 && date.getDate() === day;
  return exists ? date : null;
}

export function parseHmToLocalDate(text: string, base = new Date()): Date | null {
  const [, hours, minutes] = HM.exec(text.trim())?.map(Number) ?? [];
  if (hours === undefined || minutes === undefined) return null;
  const date = new Date(base);
  date.setHours(Math.min(hours, 23), Math.min(minutes, 59), 0, 0);
  return date;
}

/** Reads a draft, a bare date or a server's timestamp. What can't be read is the current moment. */
export function parseLocalDateTimeDraft(text: string): Date {
  const trimmed = text.trim();
  const date = parseYmdToLocalDate(trimmed.slice(0, 10));
  if (!date) return new Date();
  const rest = trimmed.slice(10);
  const time = DRAFT_TIME.exec(rest);
  if (time) {
    const [, hours = 0, minutes = 0, seconds = 0] = time.map((part) => Number(part ?? 0));
    date.setHours(Math.min(hours, 23), Math.min(minutes, 59), Math.min(seconds, 59), 0);
    return date;
  }
  if (!rest) {
    date.setHours(9, 0, 0, 0);
    return date;
  }
  const instant = new Date(trimmed);
  return Number.isNaN(instant.getTime()) ? new Date() : instant;
}

export const formatLocalDateTimeDraft = (date: Date) =>
  `${formatLocalYmd(date)}T${formatLocalHm(date)}`;

export function formatDateRuDisplay(text: string): string {
  const date = parseYmdToLocalDate(text);
  return date ? formatLocalDateRu(date) : text;
}

export const formatDateTimeRuShort = (text: string) =>
  formatLocalMinuteRu(parseLocalDateTimeDraft(text));

/** Where the bounds contradict each other, the maximum holds. */
export function boundDate(date: Date, minimum?: Date, maximum?: Date): Date {
  const raised = minimum && date < minimum ? minimum : date;
  return maximum && raised > maximum ? maximum : raised;
}
