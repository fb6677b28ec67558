import { createProject } from '@/api/projectsApi';
import { cacheNew } from '@/data/cacheRecord';
import { useCounterparties } from '@/data/directories';
import { typedIn } from '@/data/leaveForm';
import { useAction } from '@/data/useAction';
import { useFormValue, useRecordForm } from '@/data/useRecordForm';
import { notifyInfo } from '@/toast';
import { useAskOnBack } from '@/uiVisibility';
import { projectKeys } from '../projectKeys';
import { readClient } from '../readClient';

export function useProjectCreation(enabled: boolean) {
  const newForm = useRecordForm({
    record: ['project'],
    empty: { name: '', legalEntityId: '', counterpartyId: '' },
    isContinued: true,
  });
  useAskOnBack(typedIn(newForm, ({ name }) => [name]));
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
        if (counterpartyId) await readClient(counterpartyId);
        const project = {
          name: name.trim(),
          legalEntityId,
          counterpartyId: counterpartyId || undefined,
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
  return { newForm, counterparties, createProjectM };
}

export type ProjectCreation = ReturnType<typeof useProjectCreation>;
