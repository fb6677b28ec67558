export type ReportScheduleMode = 'daily' | 'weekdays' | 'weekly' | 'monthly';

export const REPORT_SCHEDULE_MODES: { id: ReportScheduleMode; label: string }[] = [
  { id: 'daily', label: 'Каждый день' },
  { id: 'weekdays', label: 'По будням' },
  { id: 'weekly', label: 'Раз в неделю' },
  { id: 'monthly', label: 'Раз в месяц' },
];

/** The ids are cron's weekday numbers. */
export const REPORT_WEEKDAY_OPTIONS = [
  { id: '1', label: 'Понедельник' },
  { id: '2', label: 'Вторник' },
  { id: '3', label: 'Среда' },
  { id: '4', label: 'Четверг' },
  { id: '5', label: 'Пятница' },
  { id: '6', label: 'Суббота' },
  { id: '0', label: 'Воскресенье' },
];

function clamped(text: string | undefined, min: number, max: number, otherwise: number) {
  const value = Math.trunc(Number(text));
  return Number.isNaN(value) ? otherwise : Math.min(max, Math.max(min, value));
}

/** Six fields, seconds first, with the hour as it was picked on this device. */
export function reportScheduleCron(mode: string, time: string, weekday: string, monthDay: string) {
  const [hour, minute] = time.split(':');
  const at = `0 ${clamped(minute, 0, 59, 0)} ${clamped(hour, 0, 23, 9)}`;
  if (mode === 'daily') return `${at} * * *`;
  if (mode === 'weekdays') return `${at} * * 1-5`;
  if (mode === 'monthly') return `${at} ${clamped(monthDay, 1, 28, 1)} * *`;
  return `${at} * * ${clamped(weekday, 0, 6, 1)}`;
}

export function scheduleHumanText(mode: string, time: string, weekday: string, monthDay: string) {
  if (mode === 'daily') return `Каждый день в ${time}`;
  if (mode === 'weekdays') return `По будням в ${time}`;
  if (mode === 'monthly') return `Каждый месяц ${monthDay}-го числа в ${time}`;
  const name = REPORT_WEEKDAY_OPTIONS.find(({ id }) => id === weekday)?.label ?? 'Понедельник';
  return `Каждую неделю, ${name.toLowerCase()}, в ${time}`;
}

export const splitRecipients = (text: string) =>
  text
    .split(/[,;\r\n]/)
    .map((address) => address.trim())
    .filter(Boolean);
