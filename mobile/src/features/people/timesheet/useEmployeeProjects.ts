import { patchEmployeeProjects } from '@/api/peopleApi';
import { listProjects } from '@/api/projectsApi';
import { useProjects } from '@/data/directories';
import { invalidate } from '@/data/invalidate';
import { useAction } from '@/data/useAction';
import { useList } from '@/data/useList';
import { useRecordForm } from '@/data/useRecordForm';
import { notifyInfo } from '@/toast';
import { allPages } from '../allPages';
import { peopleKeys } from '../peopleKeys';

/** A save replaces the member's whole list, so a project on an unread page would be taken away. */
const listMemberProjects = (memberUserId: string) =>
  allPages(100, (page) => listProjects({ memberUserId, includeArchived: true, ...page }));

/** The projects that the chosen employee is assigned to. */
export function useEmployeeProjects(userId: string, canWriteProjects: boolean) {
  const isEnabled = canWriteProjects && userId !== '';
  const projectsCatalog = useProjects(isEnabled);
  const { query: employeeProjectsForManagerQ } = useList(
    { queryKey: peopleKeys.memberProjects(userId), queryFn: () => listMemberProjects(userId) },
    isEnabled,
  );
  // Kept sorted, so that the order of ticking doesn't count as a change.
  const projectsForm = useRecordForm({
    key: userId,
    query: employeeProjectsForManagerQ,
    toFields: (projects) => ({
      projectIds: projects.flatMap(({ id, archivedAt }) => (archivedAt ? [] : [String(id)])).sort(),
    }),
    empty: { projectIds: [] as string[] },
  });

  const toggleEmployeeProject = (id: string, isOn: boolean) => {
    const others = projectsForm.getValues().projectIds.filter((other) => other !== id);
    projectsForm.set({ projectIds: isOn ? [...others, id].sort() : others });
  };

  const patchEmployeeProjectsM = useAction(
    async () => {
      await projectsForm.submit(({ projectIds }) => patchEmployeeProjects(userId, projectIds));
      notifyInfo('Проекты сотрудника обновлены');
      await invalidate('project', peopleKeys.memberProjects(userId));
    },
    { subject: userId },
  );

  return {
    projectsCatalog,
    employeeProjectsForManagerQ,
    projectsForm,
    toggleEmployeeProject,
    patchEmployeeProjectsM,
  };
}
