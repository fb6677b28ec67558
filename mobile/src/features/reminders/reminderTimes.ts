import { formatLocalHm, formatLocalYmd, twoDigits } from '@/format/localDate';

const UNKNOWN_TIME_ZONE = 'Asia/Novosibirsk';
export const USUAL_TIME = '09:00';

/** The time that a new reminder has until the user chooses one. `hour` is the one that runs now. */
export function offeredTime(date: string, today: string, hour: number): string {
  if (date !== today || hour < 9) return USUAL_TIME;
  return hour < 23 ? `${twoDigits(hour + 1)}:00` : '23:59';
}

export function deviceTimeZone(): string {
  try {
    return Intl.DateTimeFormat().resolvedOptions().timeZone || UNKNOWN_TIME_ZONE;
  } catch {
    return UNKNOWN_TIME_ZONE;
  }
}

function isTimeZone(name: string): boolean {
  try {
    return name !== '' && Boolean(Intl.DateTimeFormat('en-US', { timeZone: name }));
  } catch {
    return false;
  }
}

type StoredTime = {
  remindAtUtc: string;
  timezone?: string | null;
  localDate?: string | null;
  localTime?: string | null;
};

/** A reminder's date and time are in its own time zone, even if the phone's has changed since. */
export function reminderTimeZone({ timezone }: Pick<StoredTime, 'timezone'>): string {
  const own = timezone?.trim() ?? '';
  return isTimeZone(own) ? own : deviceTimeZone();
}

/** The date (YYYY-MM-DD) and time (HH:MM) with which a stored reminder goes back into the form. */
export function reminderEditorYmdHmFromDto({
  remindAtUtc,
  timezone,
  localDate,
  localTime,
  fallbackTimeZone,
}: StoredTime & { fallbackTimeZone: string }): { date: string; time: string } {
  const [date, time] = [localDate?.trim(), localTime?.trim()];
  if (date && time) return { date, time: time.slice(0, 5) };
  const at = new Date(remindAtUtc);
  if (Number.isNaN(at.getTime())) return { date: '', time: USUAL_TIME };
  return (
    wallClock(at, timezone?.trim() || fallbackTimeZone) ?? {
      date: formatLocalYmd(at),
      time: formatLocalHm(at),
    }
  );
}

function wallClock(at: Date, timeZone: string) {
  if (!isTimeZone(timeZone)) return null;
  const parts = new Intl.DateTimeFormat('en-US', {
    timeZone,
    hourCycle: 'h23',
    year: 'numeric',
    month: '2-digit',
    day: '2-digit',
    hour: '2-digit',
    minute: '2-digit',
  }).formatToParts(at);
  const [year, month, day, hour, minute] = (
    ['year', 'month', 'day', 'hour', 'minute'] as const
  ).map((type) => parts.find((part) => part.type === type)?.value);
  if (!year || !month || !day || !hour || !minute) return null;
  return { date: `${year.padStart(4, '0')}-${month}-${day}`, time: `${hour}:${minute}` };
}
