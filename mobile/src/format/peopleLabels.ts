import { labelOf, spaced } from './labelOf';
import {
  APPEAL_STATUS_OPTIONS,
  APPEAL_TYPE_OPTIONS,
  employeeLabel,
  type NamedEmployee,
} from './peopleUtils';

type Code = string | null | undefined;
type Options = readonly { value: string; label: string }[];

export const PAYROLL_TYPE_OPTIONS = [
  { value: 'accrual', label: 'Начисление' },
  { value: 'payment', label: 'Выплата' },
  { value: 'bonus', label: 'Премия' },
  { value: 'fine', label: 'Штраф' },
] as const;

const labelsOf = (options: Options) =>
  Object.fromEntries(options.map(({ value, label }) => [value, label]));

export const appealTypeRu = (type: Code) =>
  type?.trim() ? labelOf(labelsOf(APPEAL_TYPE_OPTIONS), type) : '—';

export const appealStatusRu = (status: Code) =>
  status?.trim() ? labelOf(labelsOf(APPEAL_STATUS_OPTIONS), status, spaced(status)) : '—';

export const payrollEntryTypeRu = (type: Code) =>
  type?.trim()
    ? labelOf(labelsOf(PAYROLL_TYPE_OPTIONS), type.trim().toLowerCase(), spaced(type))
    : '—';

/** An option list in the shape that chips and pickers take. */
export const asChoices = <Id extends string>(options: readonly { value: Id; label: string }[]) =>
  options.map(({ value, label }) => ({ id: value, label }));

export const employeeChoicesOf = (profiles: readonly (NamedEmployee & { userId: string })[]) =>
  profiles.map((profile) => ({ id: String(profile.userId), label: employeeLabel(profile) }));

/** A figure as the backend sent it. */
export const orDash = (value: string | number | null | undefined) => String(value ?? '—');
