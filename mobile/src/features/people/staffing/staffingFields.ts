import type { StaffingUnit } from '@/api/peopleApi';
import { decimalToInput, readDecimal } from '@/format/decimalInput';

/** The form for a unit; the empty one without a unit. */
export const staffingFields = (unit: Partial<StaffingUnit> | undefined) => ({
  staffRoleTitle: unit?.title ?? '',
  staffSlotsCount: decimalToInput(unit?.slotsCount ?? 1),
  staffingUnitSalary: decimalToInput(unit?.salaryAmount),
  staffingUnitShift: unit?.shiftPattern ?? '',
  staffLegalEntityId: unit?.legalEntityId ?? '',
  staffInstructionDocumentId: unit?.instructionDocumentId ?? '',
  staffLaborContractDocumentId: unit?.laborContractDocumentId ?? '',
  staffInternalRulesDocumentId: unit?.internalRulesDocumentId ?? '',
  staffRegulationDocumentId: unit?.regulationDocumentId ?? '',
  staffUserId: unit?.assignedUserId ?? '',
});

export type StaffingFields = ReturnType<typeof staffingFields>;

/** The fields that are left out of the request when they are empty. */
export const STAFFING_LABELS = {
  staffRoleTitle: 'Название должности',
  staffingUnitSalary: 'Оклад (число)',
  staffingUnitShift: 'График / сменность',
  staffLegalEntityId: 'Юрлицо единицы',
  staffInstructionDocumentId: 'Инструкция / регламент',
  staffLaborContractDocumentId: 'Трудовой договор',
  staffInternalRulesDocumentId: 'Внутренние правила',
  staffRegulationDocumentId: 'Положения / регламенты',
};

/** An emptied field is left out, except for the holder: without one the unit is free. */
export const unitBody = (v: StaffingFields) => ({
  title: v.staffRoleTitle || undefined,
  slotsCount: readDecimal(v.staffSlotsCount, 'Кол-во ставок должно быть числом') ?? 1,
  salaryAmount: readDecimal(v.staffingUnitSalary, 'Оклад должен быть числом')?.toString(),
  shiftPattern: v.staffingUnitShift || undefined,
  legalEntityId: v.staffLegalEntityId || undefined,
  instructionDocumentId: v.staffInstructionDocumentId || undefined,
  laborContractDocumentId: v.staffLaborContractDocumentId || undefined,
  internalRulesDocumentId: v.staffInternalRulesDocumentId || undefined,
  regulationDocumentId: v.staffRegulationDocumentId || undefined,
  assignedUserId: v.staffUserId || null,
});
