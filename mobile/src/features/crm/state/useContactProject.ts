import { useRef } from 'react';
import {
  type CrmContactDetail,
  getCrmContact,
  linkCrmContactProject,
  updateCrmContact,
} from '@/api/crmApi';
import { createProject, listProjects } from '@/api/projectsApi';
import { cacheNew, cacheRecord } from '@/data/cacheRecord';
import { projectsQuery, useProjects } from '@/data/directories';
import { ChangedMeanwhileError } from '@/data/layOver';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { allPages } from '@/lib/allPages';
import { notifyInfo } from '@/toast';
import { systemAlert } from '@/toast/systemAlert';
import type { CrmRights } from './useCrmRights';

const projectNameOf = (contactName: string) => `${contactName || 'Проект'} (из CRM)`;

export function useContactProject(
  contactId: string,
  contact: CrmContactDetail | undefined,
  rights: CrmRights,
  saveEdits: () => Promise<void>,
) {
  const record = ['contact', contactId] as const;
  const { items, query: projectsQ } = useProjects(contactId !== '' && rights.canReadProjects);
  const projectsForLink = items.filter(({ archivedAt }) => !archivedAt);
  const projectForm = useRecordForm({
    record: ['contact', contactId, 'project'],
    empty: { projectId: '' },
  });
  const linkedId = contact?.projectId;
  const linkedName = projectsForLink.find(({ id }) => id === linkedId)?.name;
  const unlistedName = projectsQ.isLoading ? 'Загрузка…' : `Проект ${linkedId?.slice(0, 8)}…`;
  const linkedProjectName = linkedId ? (linkedName ?? unlistedName) : null;

  /** By contact: what the user has linked last, also when the response was lost. */
  const ownLinks = useRef<Record<string, string>>({});
  /** The contact as stored now. A project that the user hadn't seen at the tap must not be replaced. */
  const readAgain = async () => {
    const stored = await getCrmContact(contactId);
    const known = [linkedId, ownLinks.current[contactId]];
    if (stored.projectId && !known.includes(stored.projectId))
      throw new ChangedMeanwhileError('Связанный проект уже изменили.');
    return stored;
  };
  const linkProject = async (projectId: string) => {
    ownLinks.current[contactId] = projectId;
    await linkCrmContactProject(contactId, projectId);
    cacheRecord(record, { projectId });
  };
  // With the projects, because a colleague's may be new, and would stand there without its name.
  const shared = { record, saves: null, changes: ['contact', 'project'] } as const;
  const linkProjectM = useAction(
    async (projectId: string) => {
      await projectForm.submit(async () => {
        await readAgain();
        await linkProject(projectId);
      });
      notifyInfo('Проект привязан к лиду');
    },
    { ...shared, errorText: 'Не удалось привязать проект' },
  );
  const unlinkProjectM = useAction(
    async () => {
      await readAgain();
      const { projectId } = projectForm.getValues();
      // Without the form, which refuses a chosen project that somebody has deleted since.
      await updateCrmContact(contactId, { projectId: null });
      cacheRecord(record, { projectId: null });
      if (projectForm.getValues().projectId === projectId) projectForm.reset();
      notifyInfo('Проект отвязан от лида');
    },
    { ...shared, errorText: 'Не удалось отвязать проект' },
  );
  const creation = { ...shared, errorText: 'Не удалось создать проект' };
  /** Of the contact as stored now, which may have got its name or counterparty since the tap. */
  const create = async (legalEntityId: string, { name, counterpartyId }: CrmContactDetail) => {
    const created = await createProject({
      name: projectNameOf(name),
      legalEntityId,
      counterpartyId: counterpartyId || undefined,
    });
    cacheNew(projectsQuery.queryKey, created);
    const projectId = String(created.id);
    await linkProject(projectId).catch((error: unknown) => {
      // The project exists now, so the user retries the link alone and makes no duplicate.
      projectForm.set({ projectId });
      throw error;
    });
    notifyInfo('Проект создан и привязан');
  };
  const createAnotherM = useAction(
    async (legalEntityId: string) => create(legalEntityId, await readAgain()),
    creation,
  );
  const createProjectM = useAction(async (legalEntityId: string) => {
    await saveEdits();
    const stored = await readAgain();
    // An earlier attempt may have made it, although its response was lost or its link has failed.
    const { items: present } = await allPages(200, (page) => listProjects(page));
    const namesake = present.find(({ name }) => name === projectNameOf(stored.name));
    if (!namesake) return create(legalEntityId, stored);
    systemAlert(`Проект «${namesake.name}» уже есть`, 'Привязать его или создать ещё один?', [
      { text: 'Отмена', style: 'cancel' },
      { text: 'Создать ещё один', onPress: () => createAnotherM.mutate(legalEntityId) },
      {
        text: 'Привязать',
        onPress: () => {
          projectForm.set({ projectId: namesake.id });
          linkProjectM.mutate(namesake.id);
        },
      },
    ]);
  }, creation);

  return {
    projectsQ,
    projectsForLink,
    projectForm,
    linkedProjectName,
    linkProjectM,
    unlinkProjectM,
    createProjectM,
    isCreatingProject: createProjectM.isPending || createAnotherM.isPending,
  };
}

export type ContactProject = ReturnType<typeof useContactProject>;
