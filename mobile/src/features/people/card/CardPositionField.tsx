import { ChipRow } from '@/components/controls/Chips';
import { Field } from '@/components/fields/Field';
import { Labelled } from '@/components/fields/Labelled';
import { type Form, useFormValue } from '@/data/useRecordForm';
import { OptionChips } from '../OptionChips';
import type { PeopleDirectory } from '../usePeopleDirectory';
import type { CardFields } from './cardFields';

const MODES = [
  { id: 'select', label: 'Из штатки' },
  { id: 'manual', label: 'Вручную' },
] as const;

const NO_UNIT = [{ id: '', label: '— должность' }];

type CardPositionFieldProps = { s: PeopleDirectory; form: Form<CardFields>; disabled: boolean };

export function CardPositionField({ s, form, disabled }: CardPositionFieldProps) {
  const wantedMode = useFormValue(form, 'positionInputMode');
  const unitId = useFormValue(form, 'newEmployeeStaffingUnitId');
  // The mode may follow a newer profile while the chosen unit stays and would be saved unseen.
  const mode = unitId ? 'select' : wantedMode;
  const position = useFormValue(form, 'newEmployeePosition');
  // All three are set together: an untouched one would go on following the stored profile.
  const set = (positionInputMode: typeof mode, id: string, title: string) =>
    form.set({ positionInputMode, newEmployeeStaffingUnitId: id, newEmployeePosition: title });
  const titleOf = (id: string) => s.staffingUnitsList.find((unit) => unit.id === id)?.title ?? '';
  const clearUnit = () => {
    // The title of a unit that was only looked at would be saved unseen.
    form.reset(['newEmployeePosition']);
    form.set({ positionInputMode: 'select', newEmployeeStaffingUnitId: '' });
  };
  return (
    <>
      <Labelled label="Должность">
        <ChipRow
          disabled={disabled}
          options={MODES}
          value={mode === 'select' && unitId ? null : mode}
          onChange={(next) => set(next, '', '')}
        />
      </Labelled>
      {mode === 'select' ? (
        <OptionChips
          disabled={disabled}
          first={NO_UNIT}
          options={s.staffingUnitsList.map(({ id, title, assignedUserId }) => ({
            id,
            label: `${title || id} ${assignedUserId ? '(занята)' : '(своб.)'}`,
          }))}
          query={s.staffingUnitsQ}
          value={unitId || null}
          onChange={(id) => (id ? set('select', id, titleOf(id)) : clearUnit())}
        />
      ) : (
        <Field
          editable={!disabled}
          placeholder="Должность (вручную)"
          value={position}
          onChangeText={(text) => set('manual', '', text)}
        />
      )}
    </>
  );
}
