import { createProject } from '@/api/projectsApi';
import { cacheNew } from '@/data/cacheRecord';
import { existingLegalEntityId, useCounterparties, useLegalEntities } from '@/data/directories';
import { typedIn } from '@/data/leaveForm';
import { useAction } from '@/data/useAction';
import { useFormValue, useRecordForm } from '@/data/useRecordForm';
import { notifyInfo } from '@/toast';
import { useAskOnBack } from '@/uiVisibility';
import { projectKeys } from '../projectKeys';

export function useProjectCreation(enabled: boolean) {
  const newForm = useRecordForm({
    record: ['project'],
    empty: { name: '', legalEntityId: '', counterpartyId: '' },
  });
  useAskOnBack(typedIn(newForm, ({ name }) => [name]));
  // What somebody has deleted since it was chosen, its field no longer shows.
  const legalEntities = useLegalEntities(enabled);
  const newLegalEntityId = existingLegalEntityId(
    useFormValue(newForm, 'legalEntityId'),
    legalEntities,
  );
  // The counterparty can't be chosen before the legal entity.
  const counterparties = useCounterparties(enabled && newLegalEntityId !== '', {
    legalEntityId: newLegalEntityId,
  });
  const chosenId = useFormValue(newForm, 'counterpartyId');
  // A form that is back after a failure may be sent before the list has loaded again.
  const isGone =
    counterparties.query.data && !counterparties.items.some(({ id }) => id === chosenId);
  const newCounterpartyId = isGone ? '' : chosenId;
  const createProjectM = useAction(
    async () => {
      const created = await newForm.submit(async ({ name }) => {
        if (!name.trim()) throw new Error('Введите название проекта.');
        if (!newLegalEntityId) throw new Error('Выберите юрлицо для проекта.');
        const project = {
          name: name.trim(),
          legalEntityId: newLegalEntityId,
          counterpartyId: newCounterpartyId || undefined,
        };
        return { ...project, ...(await createProject(project)) };
      });
      for (const includeArchived of [false, true]) {
        cacheNew(projectKeys.browse(includeArchived), created);
      }
      notifyInfo('Проект создан');
    },
    { record: ['project'] },
  );
  return { newForm, newLegalEntityId, newCounterpartyId, counterparties, createProjectM };
}

export type ProjectCreation = ReturnType<typeof useProjectCreation>;
