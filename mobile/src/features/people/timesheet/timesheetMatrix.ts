import type { EmployeeProfile, TimesheetDay } from '@/api/peopleApi';
import { twoDigits } from '@/format/localDate';
import {
  employeeLabel,
  formatDateRu,
  formatTimesheetHoursCell,
  type TimesheetRounding,
} from '@/format/peopleUtils';
import type { UtcRange } from '@/format/utcBounds';

export type TimesheetMatrixRow = { profile: EmployeeProfile; dayMap: Map<string, TimesheetDay> };

/** What the screen, the CSV file and the print document all show. */
export type TimesheetMatrix = {
  timesheetMatrixDays: string[];
  timesheetMatrixRows: TimesheetMatrixRow[];
  timesheetCellMode: 'hours' | 'dots';
  timesheetRounding: TimesheetRounding;
};

const MONTHS =
  'Январь Февраль Март Апрель Май Июнь Июль Август Сентябрь Октябрь Ноябрь Декабрь'.split(' ');
const MAX_DAYS = 380;
const DAY_MS = 86_400_000;

/** January to the current month. */
export function monthOptionsOf(today: string) {
  const year = today.slice(0, 4);
  return MONTHS.slice(0, Number(today.slice(5, 7))).map((name, index) => ({
    value: `${year}-${twoDigits(index + 1)}`,
    label: `${name} ${year} г.`,
  }));
}

/** The UTC dates of a range that begins at midnight. */
export function daysOf({ from = '', to = '' }: UtcRange): string[] {
  const days: string[] = [];
  const end = Date.parse(to);
  for (let at = Date.parse(from); at <= end && days.length < MAX_DAYS; at += DAY_MS) {
    days.push(new Date(at).toISOString().slice(0, 10));
  }
  return days;
}

export const periodText = ({ from, to }: UtcRange) =>
  `${formatDateRu(from?.slice(0, 10))} — ${formatDateRu(to?.slice(0, 10))}`;

export function matchesFilter(profile: EmployeeProfile, search: string, status: string) {
  const texts = [employeeLabel(profile), profile.user?.email ?? ''];
  const isFound = texts.some((text) => text.toLowerCase().includes(search.toLowerCase()));
  return (
    (!search.trim() || isFound) && (status === 'all' || profile.status?.toLowerCase() === status)
  );
}

export function cellText(
  day: TimesheetDay | undefined,
  look: Pick<TimesheetMatrix, 'timesheetCellMode' | 'timesheetRounding'>,
): string {
  // Hours entered by hand count also on a day without marks, which is never "present".
  const hasManualHours = Number(day?.manualHours) > 0;
  if (!day || (day.status !== 'present' && !hasManualHours)) return '';
  if (look.timesheetCellMode === 'dots') return '●';
  const finalHours = hasManualHours ? Number(day.manualHours) : day.finalHours;
  return formatTimesheetHoursCell(
    { ...day, status: 'present', finalHours },
    look.timesheetRounding,
  );
}

/** The header and one line per employee, each ending in the signature column. */
export const tableOf = (matrix: TimesheetMatrix): string[][] => [
  ['ФИО', ...matrix.timesheetMatrixDays.map((date) => String(Number(date.slice(8)))), 'Подпись'],
  ...matrix.timesheetMatrixRows.map(({ profile, dayMap }) => [
    employeeLabel(profile),
    ...matrix.timesheetMatrixDays.map((date) => cellText(dayMap.get(date), matrix)),
    '',
  ]),
];
