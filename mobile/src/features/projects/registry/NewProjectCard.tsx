import Plus from 'lucide-react-native/icons/plus';
import { Button } from '@/components/controls/Button';
import { FormSelect, FormText } from '@/components/fields/FormFields';
import { namedOptions } from '@/components/fields/namedOptions';
import { Card } from '@/components/layout/Card';
import { createOnce } from '@/data/createOnce';
import { useFormReady, useFormSelector } from '@/data/useRecordForm';
import type { ProjectsScreenState } from '../useProjectsScreenState';
import type { ProjectCreation } from './useProjectCreation';

type Props = ProjectCreation & Pick<ProjectsScreenState, 'legalEntities'>;

export function NewProjectCard({ s }: { s: Props }) {
  const { newForm: form, newLegalEntityId, newCounterpartyId } = s;
  const { legalEntities, counterparties, createProjectM } = s;
  const isListed = counterparties.items.some(({ id }) => id === newCounterpartyId);
  const unlisted = newCounterpartyId ? 'Выбран' : '—';
  const hasName = useFormSelector(form, ({ name }) => name.trim() !== '');
  const isReady = useFormReady(form);
  return (
    <Card>
      <FormText form={form} name="name" label="Название нового проекта" placeholder="Название" />
      <FormSelect
        form={form}
        name="legalEntityId"
        caption="Юрлицо (обязательно)"
        title="Юрлицо (новый проект)"
        display={newLegalEntityId ? undefined : 'Выберите юрлицо'}
        options={[{ id: '', label: '— выберите —' }, ...namedOptions(legalEntities.items)]}
        query={legalEntities.query}
        onSelect={(legalEntityId) => form.set({ legalEntityId, counterpartyId: '' })}
      />
      <FormSelect
        form={form}
        name="counterpartyId"
        caption="Контрагент (необязательно)"
        display={isListed ? undefined : unlisted}
        options={[{ id: '', label: '— нет —' }, ...namedOptions(counterparties.items)]}
        query={counterparties.query}
        disabled={!newLegalEntityId}
      />
      <Button
        wide
        icon={Plus}
        title="Создать проект"
        busy={createProjectM.isPending}
        disabled={!hasName || !newLegalEntityId || !isReady}
        onPress={() => createOnce(form, createProjectM.mutate)}
      />
    </Card>
  );
}
