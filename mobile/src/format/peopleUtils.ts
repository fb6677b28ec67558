import { epochMs } from './epochMs';
import { labelOf } from './labelOf';

export { formatDateRuShort as formatDateRu } from './formatDateRuShort';
export { formatDateTimeRu } from './formatDateTimeRu';

type Nullable<T> = T | null | undefined;

export type NamedEmployee = {
  payload?: Nullable<{ fullName?: unknown }>;
  user?: Nullable<{ name?: Nullable<string> }>;
  position?: Nullable<string>;
};

export function employeeLabel(profile: Nullable<NamedEmployee>): string {
  for (const name of [profile?.payload?.fullName, profile?.user?.name, profile?.position]) {
    if (typeof name === 'string' && name.trim()) return name.trim();
  }
  return 'Сотрудник';
}

export const sortTimeLogsNewestFirst = <Log extends { at?: Nullable<string> }>(
  logs: readonly Log[],
): Log[] => [...logs].sort((a, b) => epochMs(b.at) - epochMs(a.at));

const PROFILE_STATUS_LABELS = {
  active: 'Активен',
  inactive: 'Неактивен',
  dismissed: 'Уволен',
  on_leave: 'В отпуске',
};
const EMPLOYEE_STATUS_LABELS = { ...PROFILE_STATUS_LABELS, fired: 'Уволен' };

function statusLabel(labels: Record<string, string>, status: Nullable<string>, none: string) {
  const code = (status ?? '').trim().toLowerCase();
  return code ? labelOf(labels, code, status ?? '') : none;
}

export const getProfileStatusLabel = (status: Nullable<string>) =>
  statusLabel(PROFILE_STATUS_LABELS, status, 'Не указан');

export const employeeStatusLabelRu = (status: Nullable<string>) =>
  statusLabel(EMPLOYEE_STATUS_LABELS, status, '—');

/** Whoever has left is offered for no new work, which the server would refuse. */
export const hasLeft = ({ status }: { status?: Nullable<string> }) =>
  status === 'dismissed' || status === 'fired';

export const normalizeDigits = (value: Nullable<string | number>) =>
  String(value ?? '').replace(/\D/g, '');

/** SNILS as the user types it: 123-456-789 01. */
export function formatSnils(value: Nullable<string | number>): string {
  const digits = normalizeDigits(value).slice(0, 11);
  const groups = [digits.slice(0, 3), digits.slice(3, 6), digits.slice(6, 9)].filter(Boolean);
  const check = digits.slice(9);
  return groups.join('-') + (check && ` ${check}`);
}

/** Tenths, halves or whole hours. */
export type TimesheetRounding = 'none' | '0.5' | '1';

type TimesheetDayHours = {
  status?: Nullable<string>;
  calculatedHours?: Nullable<number>;
  finalHours?: Nullable<number>;
  approxWorkedHours?: Nullable<number>;
  isManual?: Nullable<boolean>;
  adjustmentComment?: Nullable<string>;
};

const STEPS_PER_HOUR: Record<TimesheetRounding, number> = { none: 10, '0.5': 2, '1': 1 };

export function applyTimesheetDisplayRounding(
  hours: Nullable<number | string>,
  mode: TimesheetRounding,
): number {
  const number = Number(hours);
  const steps = STEPS_PER_HOUR[mode] ?? 1;
  return Number.isFinite(number) ? Math.round(number * steps) / steps : 0;
}

export function getTimesheetDayFinalHours(day: Nullable<TimesheetDayHours>): number {
  const hours = day?.finalHours ?? day?.approxWorkedHours;
  return typeof hours === 'number' && Number.isFinite(hours) ? hours : 0;
}

export const formatTimesheetHoursCell = (
  day: Nullable<TimesheetDayHours>,
  mode: TimesheetRounding,
): string =>
  day?.status === 'present'
    ? String(applyTimesheetDisplayRounding(getTimesheetDayFinalHours(day), mode))
    : '';

export function buildTimesheetDayTooltip(
  day: Nullable<TimesheetDayHours>,
  mode: TimesheetRounding,
): string {
  const manual = 'можно задать итог вручную (руководитель).';
  if (!day) return `Нет данных за день в сводке — ${manual}`;
  if (day.status !== 'present') return `Нет отметок — ${manual}`;
  return [
    `Расчёт: ${day.calculatedHours ?? 0} ч`,
    `Итог: ${getTimesheetDayFinalHours(day)} ч`,
    `Округление вида: ${formatTimesheetHoursCell(day, mode)} ч`,
    ...(day.isManual ? ['ручная правка'] : []),
    ...(day.adjustmentComment ? [day.adjustmentComment] : []),
  ].join(' • ');
}

/** How far an employee is with their job instruction. */
export const INSTRUCTION_STATUS_LABELS: Readonly<Record<string, string>> = {
  missing_profile: 'Нет профиля',
  missing_instruction: 'Инструкция не назначена',
  instruction_not_found: 'Документ инструкции не найден',
  not_acknowledged: 'Не подтверждена',
  outdated_acknowledgement: 'Нужно переподтверждение',
  acknowledged_current: 'Подтверждена актуальная версия',
};

export const APPEAL_TYPE_OPTIONS = [
  { value: 'question', label: 'Вопрос' },
  { value: 'request', label: 'Просьба' },
  { value: 'complaint', label: 'Жалоба' },
  { value: 'idea', label: 'Идея' },
] as const;

/** To whom an appeal goes. */
export const ADDRESSEE_ROLE_OPTIONS = [
  { value: 'manager', label: 'Руководитель' },
  { value: 'admin', label: 'Администратор' },
  { value: 'owner', label: 'Владелец' },
] as const;

export const APPEAL_STATUS_OPTIONS = [
  { value: 'under_review_until', label: 'Рассмотрим до срока' },
  { value: 'in_progress', label: 'В работе' },
  { value: 'reviewed', label: 'Рассмотрено' },
  { value: 'approved', label: 'Согласовано' },
  { value: 'rejected', label: 'Отклонена' },
] as const;

/** What a target can be set for. */
export const METRIC_OPTIONS = [
  { value: 'revenue', label: 'Выручка' },
  { value: 'sales_calls', label: 'Звонки/касания' },
  { value: 'closed_tasks', label: 'Закрытые задачи' },
  { value: 'response_time', label: 'Скорость реакции' },
  { value: 'quality_score', label: 'Качество работы' },
] as const;
