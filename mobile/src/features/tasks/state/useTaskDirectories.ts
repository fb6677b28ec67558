import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { listDocuments } from '@/api/documentsApi';
import { listEmployeeProfiles } from '@/api/employeeProfilesApi';
import { listCounterparties, listOperations } from '@/api/moneyApi';
import { listProjects } from '@/api/projectsApi';
import { asItems } from '@/lib/asItems';
import { isTaskBasisDocument } from '../taskConstants';
import type { OpenTask } from './useOpenTask';
import type { TaskList } from './useTaskList';
import type { TaskRights } from './useTaskRights';

/** The records of other modules that a task can be tied to. */
export function useTaskDirectories(
  rights: TaskRights,
  { tasksQ }: TaskList,
  { selectedTaskId, detailTab }: OpenTask,
) {
  const { canReadTasks, canReadProjects, isManagerOrAbove } = rights;
  const legalEntityId = rights.defaultLegalEntityId || undefined;
  // The tasks come first, and are painted first: each request and each answer costs them time.
  const isManaging = isManagerOrAbove && canReadTasks && !tasksQ.isLoading;
  // A company has thousands of operations, and few tasks are tied to one.
  const [isOperationWanted, setOperationWanted] = useState(false);

  const projects = useQuery({
    queryKey: ['projects', 'select', canReadProjects],
    queryFn: () => listProjects({ includeArchived: false, limit: 200, offset: 0 }),
    enabled: canReadProjects && !tasksQ.isLoading,
  });
  const employees = useQuery({
    queryKey: ['employeeProfiles'],
    queryFn: () => listEmployeeProfiles(),
    enabled: isManaging,
  });
  const documents = useQuery({
    queryKey: ['documents', 'taskCreate'],
    queryFn: () => listDocuments({ limit: 150, offset: 0 }),
    enabled: isManaging,
  });
  const operations = useQuery({
    queryKey: ['operations', 'taskCreate', rights.defaultLegalEntityId],
    queryFn: () => listOperations({ legalEntityId }),
    enabled: isManaging && isOperationWanted,
  });
  const counterparties = useQuery({
    queryKey: ['moneyCounterparties', 'taskEdit'],
    queryFn: () => listCounterparties(legalEntityId),
    // Only the card names them.
    enabled: selectedTaskId !== null && detailTab === 'edit' && canReadTasks,
  });

  return {
    projectsForSelect: asItems(projects.data),
    employeeProfilesList: asItems(employees.data),
    taskCreateDocsList: asItems(documents.data).filter(isTaskBasisDocument),
    taskCreateOpsList: asItems(operations.data),
    taskCreateOpsLoading: operations.isLoading,
    loadTaskCreateOps: () => setOperationWanted(true),
    taskCounterpartiesList: asItems(counterparties.data),
  };
}

export type TaskDirectories = ReturnType<typeof useTaskDirectories>;
