import { useState } from 'react';
import { useModuleAccess } from '@/access/useModuleAccess';
import { listDocuments } from '@/api/documentsApi';
import { listOperations } from '@/api/money/operations';
import { useCounterparties, useEmployees, useProjects } from '@/data/directories';
import { useList } from '@/data/useList';
import { hasLeft } from '@/format/peopleUtils';
import { isTaskBasisDocument } from '../taskConstants';
import type { OpenTask } from './useOpenTask';
import type { TaskRights } from './useTaskRights';

/** The options of the pickers: records of other modules that a task can be linked to. */
export function useTaskDirectories(rights: TaskRights, { selectedTaskId }: OpenTask) {
  const { canReadTasks, canReadProjects, isManagerOrAbove } = rights;
  const { defaultLegalEntityId: legalEntityId } = rights;
  const { canReadModule } = useModuleAccess();
  const canAssign = isManagerOrAbove && canReadTasks;
  const canListDocuments = canAssign && canReadModule('documents');
  const canListOperations = canAssign && canReadModule('finance');
  // A company has thousands of operations and this request has no limit, so it waits for its picker.
  const [isOperationPickerUsed, setOperationPickerUsed] = useState(false);

  const projects = useProjects(canReadProjects);
  const employees = useEmployees(canAssign);
  const counterparties = useCounterparties(selectedTaskId !== null && canReadTasks, {
    legalEntityId,
    includeUnbound: false,
  });
  const documents = useList(
    {
      queryKey: ['documents', 'taskCreate'],
      queryFn: () => listDocuments({ limit: 150, offset: 0 }),
    },
    canListDocuments,
  );
  const operations = useList(
    {
      queryKey: ['operations', 'taskCreate', legalEntityId],
      queryFn: () => listOperations({ legalEntityId: legalEntityId || undefined }),
    },
    canListOperations && isOperationPickerUsed,
  );

  return {
    projectsForSelect: projects.items,
    projectsQ: projects.query,
    // A disabled query still returns what another screen has cached.
    employeeProfilesList: canAssign ? employees.items.filter((one) => !hasLeft(one)) : [],
    employeesQ: canAssign ? employees.query : undefined,
    taskCounterpartiesList: counterparties.items,
    counterpartiesQ: counterparties.query,
    canListDocuments,
    canListOperations,
    taskCreateDocsList: documents.items.filter(isTaskBasisDocument),
    documentsQ: documents.query,
    taskCreateOpsList: operations.items,
    operationsQ: operations.query,
    loadTaskCreateOps: () => setOperationPickerUsed(true),
  };
}

export type TaskDirectories = ReturnType<typeof useTaskDirectories>;
