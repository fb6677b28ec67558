import { createProject } from '@/api/projectsApi';
import { cacheNew } from '@/data/cacheRecord';
import { useCounterparties } from '@/data/directories';
import { useAction } from '@/data/useAction';
import { useFormValue, useRecordForm } from '@/data/useRecordForm';
import { notifyInfo } from '@/toast';
import { projectKeys } from '../projectKeys';

export function useProjectCreation(enabled: boolean) {
  const newForm = useRecordForm({
    record: ['project'],
    empty: { name: '', legalEntityId: '', counterpartyId: '' },
  });
  const newLegalEntityId = useFormValue(newForm, 'legalEntityId');
  // The counterparty can't be chosen before the legal entity.
  const counterparties = useCounterparties(enabled && newLegalEntityId !== '', {
    legalEntityId: newLegalEntityId,
  });
  const createProjectM = useAction(
    async () => {
      const created = await newForm.submit(async ({ name, legalEntityId, counterpartyId }) => {
        if (!name.trim()) throw new Error('Введите название проекта.');
        if (!legalEntityId) throw new Error('Выберите юрлицо для проекта.');
        return createProject({
          name: name.trim(),
          legalEntityId,
          counterpartyId: counterpartyId || undefined,
        });
      });
      for (const includeArchived of [false, true]) {
        cacheNew(projectKeys.browse(includeArchived), created);
      }
      notifyInfo('Проект создан');
    },
    { record: ['project'] },
  );
  return { newForm, counterparties, createProjectM };
}

export type ProjectCreation = ReturnType<typeof useProjectCreation>;
