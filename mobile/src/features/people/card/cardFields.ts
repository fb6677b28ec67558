import type { ModuleAccessMap } from '@/access/moduleAccess';
import type { ExtractedRequisites } from '@/api/documentsApi';
import type {
  EmployeeProfile,
  EmployeeProfileChange,
  EmployeeStatus,
  StaffingUnit,
} from '@/api/peopleApi';
import { formatSnils, normalizeDigits } from '@/format/peopleUtils';

/** What the card's text fields hold for a profile; empty ones without a profile. */
export function cardTexts(profile: Partial<EmployeeProfile> | undefined) {
  const card = profile?.payload;
  return {
    newEmployeeFullName: card?.fullName ?? profile?.user?.name ?? '',
    newEmployeeEmail: profile?.user?.email ?? '',
    // The payload is free JSON, in which an import may have stored these as numbers.
    newEmployeeSnils: String(card?.snils ?? ''),
    newEmployeeInn: String(card?.inn ?? ''),
    newEmployeePassportSeries: String(card?.passportSeries ?? ''),
    newEmployeePassportNumber: String(card?.passportNumber ?? ''),
    newEmployeePassportIssuedBy: card?.passportIssuedBy ?? '',
    newEmployeePassportIssuedAt: card?.passportIssuedAt ?? '',
    newEmployeeRegistrationAddress: card?.registrationAddress ?? '',
    newEmployeeLegalEntityId: card?.employerLegalEntityId ?? '',
    newEmployeeQuestionnaireText: card?.questionnaireText ?? '',
    newEmployeePosition: profile?.position ?? '',
  };
}

export type CardFields = ReturnType<typeof cardTexts> & {
  newEmployeeStaffingUnitId: string;
  positionInputMode: 'select' | 'manual';
  newEmployeeStatus: EmployeeStatus;
  companyModuleAccessDraft: ModuleAccessMap;
};

/** The fields that a user can empty. */
export const CARD_LABELS = {
  newEmployeeFullName: 'ФИО',
  newEmployeeEmail: 'Эл. почта',
  newEmployeeSnils: 'СНИЛС',
  newEmployeeInn: 'ИНН',
  newEmployeePassportSeries: 'Паспорт: серия',
  newEmployeePassportNumber: 'Паспорт: номер',
  newEmployeePassportIssuedBy: 'Паспорт: кем выдан',
  newEmployeeRegistrationAddress: 'Адрес регистрации',
  newEmployeeQuestionnaireText: 'Анкета / комментарий (текст анкеты)',
  newEmployeePosition: 'Должность',
};

/**
 * Saving assigns the preselected unit and frees the employee's others. So it is never one that
 * somebody else holds, and a vacancy only for a current employee who has no unit.
 */
export function positionChoice(profile: EmployeeProfile | undefined, units: StaffingUnit[]) {
  const position = profile?.position?.trim() ?? '';
  const namesakes = position ? units.filter(({ title }) => title?.trim() === position) : [];
  const isHeld = ({ assignedUserId }: StaffingUnit) => assignedUserId === profile?.userId;
  const hasLeft = profile?.status === 'dismissed' || profile?.status === 'fired';
  const unit =
    hasLeft || units.some(isHeld)
      ? namesakes.find(isHeld)
      : namesakes.find(({ assignedUserId }) => !assignedUserId);
  return {
    newEmployeeStaffingUnitId: unit?.id ?? '',
    positionInputMode: position && !unit ? 'manual' : 'select',
  } as const;
}

const withoutSpaces = (text: string) => text.replace(/\s/g, '');
const seriesOf = (v: CardFields) => withoutSpaces(v.newEmployeePassportSeries).toUpperCase();
const numberOf = (v: CardFields) => withoutSpaces(v.newEmployeePassportNumber);

export const isSnilsValid = (v: CardFields) =>
  [0, 11].includes(normalizeDigits(v.newEmployeeSnils).length);
export const isInnValid = (v: CardFields) =>
  [0, 10, 12].includes(normalizeDigits(v.newEmployeeInn).length);
export const isPassportSeriesValid = (v: CardFields) => /^([\dA-ZА-ЯЁ]{2,16})?$/.test(seriesOf(v));
export const isPassportNumberValid = (v: CardFields) => /^(\d{4,16})?$/.test(numberOf(v));
export const isPassportIssuedAtValid = (v: CardFields) =>
  /^(\d{4}-\d{2}-\d{2})?$/.test(v.newEmployeePassportIssuedAt);

export const areNumbersValid = (v: CardFields) => isSnilsValid(v) && isInnValid(v);
export const isPassportValid = (v: CardFields) =>
  isPassportSeriesValid(v) && isPassportNumberValid(v) && isPassportIssuedAtValid(v);

export const cardChange = (
  userId: string,
  v: CardFields,
  unit: StaffingUnit | undefined,
  scanFileNames: string[],
): EmployeeProfileChange => ({
  userId,
  email: v.newEmployeeEmail.trim() || undefined,
  position: (unit ? unit.title : v.newEmployeePosition) || undefined,
  status: v.newEmployeeStatus,
  payload: {
    source: 'kadry_create',
    employerLegalEntityId: v.newEmployeeLegalEntityId || undefined,
    fullName: v.newEmployeeFullName || undefined,
    snils: v.newEmployeeSnils || undefined,
    inn: v.newEmployeeInn || undefined,
    passportSeries: seriesOf(v) || undefined,
    passportNumber: numberOf(v) || undefined,
    passportIssuedBy: v.newEmployeePassportIssuedBy.trim() || undefined,
    passportIssuedAt: v.newEmployeePassportIssuedAt || undefined,
    registrationAddress: v.newEmployeeRegistrationAddress.trim() || undefined,
    questionnaireText: v.newEmployeeQuestionnaireText.trim() || undefined,
    scanFileNames,
  },
});

/** The fields for which the recognition found a value. */
export function recognisedFields({ requisites: found }: ExtractedRequisites): Partial<CardFields> {
  const values = {
    newEmployeeFullName: found?.fullName ?? found?.fio,
    newEmployeeSnils: formatSnils(found?.snils),
    newEmployeeInn: found?.inn,
    newEmployeePassportSeries: found?.passportSeries ?? found?.series,
    newEmployeePassportNumber: found?.passportNumber ?? found?.number,
    newEmployeeRegistrationAddress: found?.registrationAddress ?? found?.address,
    newEmployeeEmail: found?.email,
  };
  const filled = Object.entries(values).filter(([, value]) => value);
  return Object.fromEntries(filled.map(([name, value]) => [name, String(value)]));
}
