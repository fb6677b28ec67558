import { Button } from '@/components/controls/Button';
import { FormDecimal, FormText } from '@/components/fields/FormFields';
import { SideBySide } from '@/components/layout/SideBySide';
import { createOnce } from '@/data/createOnce';
import { useFormReady } from '@/data/useRecordForm';
import { StaffingTrainingSectionsBlock } from '@/features/training/StaffingTrainingSectionsBlock';
import { documentChoices } from '../hrDocuments';
import { employeesOf, FormOptionChips } from '../OptionChips';
import { fillOnce } from '../useEmployeeDocument';
import type { PeopleDirectory } from '../usePeopleDirectory';
import { STAFFING_LABELS } from './staffingFields';
import type { Staffing } from './useStaffingForm';

const DOCUMENT_FIELDS = [
  ['staffInstructionDocumentId', 'hrInstructionDocs'],
  ['staffLaborContractDocumentId', 'hrLaborContractDocs'],
  ['staffInternalRulesDocumentId', 'hrInternalRulesDocs'],
  ['staffRegulationDocumentId', 'hrRegulationDocs'],
] as const;

export function StaffingForm({ s, r }: { s: PeopleDirectory; r: Staffing }) {
  const { staffingForm: form, upsertStaffingM: saveM, applyStaffingDocumentM: applyM } = r;
  // A successful save empties the form, and would take along what was changed meanwhile.
  const isLocked = saveM.isPending;
  const isReady = useFormReady(form);
  const field = (name: keyof typeof STAFFING_LABELS) => ({
    form,
    name,
    editable: !isLocked,
    placeholder: STAFFING_LABELS[name],
  });
  return (
    <>
      <FormText {...field('staffRoleTitle')} />
      <SideBySide>
        <FormDecimal
          form={form}
          name="staffSlotsCount"
          placeholder="Кол-во ставок"
          editable={!isLocked}
        />
        <FormDecimal {...field('staffingUnitSalary')} />
      </SideBySide>
      <FormText {...field('staffingUnitShift')} />
      <FormOptionChips
        clearable
        disabled={isLocked}
        form={form}
        name="staffLegalEntityId"
        label={STAFFING_LABELS.staffLegalEntityId}
        options={s.legalEntitiesList.map(({ id, name }) => ({ id, label: name || id }))}
        query={s.legalEntitiesQ}
      />
      {DOCUMENT_FIELDS.map(([name, documents]) => (
        <FormOptionChips
          key={name}
          clearable
          disabled={isLocked}
          form={form}
          name={name}
          label={STAFFING_LABELS[name]}
          options={documentChoices(s[documents])}
          query={s.docsQ}
        />
      ))}
      <FormOptionChips
        clearable
        disabled={isLocked}
        form={form}
        name="staffUserId"
        label="Сотрудник на единице (форма)"
        {...employeesOf(s)}
      />
      <StaffingTrainingSectionsBlock staffingUnitId={r.staffEditingUnitId} />
      <Button
        main
        title="Сохранить единицу"
        busy={saveM.isPending}
        disabled={!isReady}
        onPress={() => (r.staffEditingUnitId ? saveM.mutate() : createOnce(form, saveM.mutate))}
      />
      <Button
        wide
        variant="outline"
        title="Очистить форму"
        disabled={isLocked}
        onPress={r.clearStaffingForm}
      />
      <Button
        wide
        variant="outline"
        title="Применить ТД к сотруднику (из формы)"
        busy={applyM.isPending}
        onPress={() => fillOnce(applyM, r.typedUnit)}
      />
    </>
  );
}
