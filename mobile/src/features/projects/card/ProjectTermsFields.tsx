import { FormDateTime, FormDecimal, FormSelect } from '@/components/fields/FormFields';
import { namedOptions } from '@/components/fields/namedOptions';
import { useFormValue } from '@/data/useRecordForm';
import { PROJECT_STATUS_OPTIONS, projectRegistryStatusLabelRu } from '../projectRegistryStatus';
import type { ProjectDetailState } from '../useProjectDetailState';
import type { ProjectEditing } from './useProjectEditing';

/** The form, and the lists that its fields choose from. */
export type ProjectTerms = ProjectEditing &
  Pick<ProjectDetailState, 'legalEntityId' | 'legalEntities' | 'counterparties'>;

type Props = { s: ProjectTerms; deadlineLabel: string; deadlinePlaceholder?: string };

/** The fields that the edit form and the finance section share. */
export function ProjectTermsFields({ s, deadlineLabel, deadlinePlaceholder }: Props) {
  const { form, legalEntityId, legalEntities, counterparties } = s;
  const counterpartyId = useFormValue(form, 'counterpartyId');
  const status = useFormValue(form, 'registryStatus');
  // A stored counterparty that the list doesn't hold is still saved, so it must not read as none.
  const isUnlisted =
    counterpartyId && !counterparties.items.some(({ id }) => id === counterpartyId);
  return (
    <>
      <FormSelect
        form={form}
        name="legalEntityId"
        label="Юрлицо"
        caption="Выберите юрлицо"
        display={legalEntityId ? undefined : ''}
        options={[{ id: '', label: '— не выбрано —' }, ...namedOptions(legalEntities.items)]}
        query={legalEntities.query}
        onSelect={(id) => {
          if (id !== legalEntityId) form.set({ legalEntityId: id, counterpartyId: '' });
        }}
      />
      <FormSelect
        form={form}
        name="counterpartyId"
        label="Контрагент"
        caption="Без контрагента"
        display={isUnlisted ? 'Выбран' : undefined}
        options={[{ id: '', label: 'Без контрагента' }, ...namedOptions(counterparties.items)]}
        query={counterparties.query}
        disabled={!legalEntityId}
      />
      <FormDateTime
        form={form}
        name="deadline"
        label={deadlineLabel}
        placeholder={deadlinePlaceholder}
      />
      <FormDecimal form={form} name="totalAmount" label="Сумма проекта, ₽" />
      <FormSelect
        form={form}
        name="registryStatus"
        label="Статус проекта"
        caption="Статус проекта"
        display={projectRegistryStatusLabelRu(status)}
        options={PROJECT_STATUS_OPTIONS}
      />
    </>
  );
}
