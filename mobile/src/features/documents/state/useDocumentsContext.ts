import { useState } from 'react';
import { useModuleAccess } from '@/access/useModuleAccess';
import type { LoadableQuery } from '@/components/lists/ListState';
import { useCounterparties, useEmployees, useLegalEntities, useProjects } from '@/data/directories';
import {
  type OpenModule,
  useMobileShellNavigateToModule,
} from '@/navigation/useMobileShellNavigateToModule';
import { useAuthProfile } from '@/session/useAuthProfile';
import type { DocumentsPageView } from '../documentsOpenParam';

/** A list that this user may not read has no rows and no query. */
export type Directory<Item> = {
  items: readonly Item[];
  query?: LoadableQuery & { dataUpdatedAt: number };
};

const CLOSED: Directory<never> = { items: [] };

/** A disabled query still shows what another module has put into the cache. */
export const onlyIf = <Item>(isAllowed: boolean, list: Directory<Item>): Directory<Item> =>
  isAllowed ? list : CLOSED;

export type DocumentsContext = ReturnType<typeof useDocumentsContext>;

type Shown = { view: DocumentsPageView; isHrMode: boolean; isEditorOpen: boolean };

/** The rights and the directories that every section of the page reads. */
export function useDocumentsContext({ view, isHrMode, isEditorOpen }: Shown) {
  const { profile } = useAuthProfile();
  const { canReadModule, canWriteModule } = useModuleAccess();
  const openModule = useMobileShellNavigateToModule();
  const navigateModule: OpenModule = (screen, params) => openModule(screen, params, { push: true });
  const isManagerOrAbove = profile?.isManagerOrAbove ?? false;
  const isOwnerOrAdmin = profile?.isOwnerOrAdmin ?? false;
  const isRegistry = view === 'documents_registry';
  const isCreation = view === 'documents_create';

  const [wasEmployeeFilterOpened, setEmployeeFilterOpened] = useState(false);
  const needsEmployees =
    (view === 'employees_registry' && isOwnerOrAdmin) ||
    (isCreation && isHrMode) ||
    (isRegistry && isManagerOrAbove && wasEmployeeFilterOpened);
  const canReadProjects = canReadModule('projects');

  const legalEntities = useLegalEntities();
  const counterparties = useCounterparties(isManagerOrAbove);
  const projects = useProjects(canReadProjects && (isRegistry || isCreation || isEditorOpen));
  const employees = useEmployees(needsEmployees);

  return {
    view,
    userId: profile?.user?.id,
    isManagerOrAbove,
    isOwnerOrAdmin,
    canReadModule,
    documentsReadOnly: !canWriteModule('documents'),
    navigateModule,
    legalEntities,
    counterparties: onlyIf(isManagerOrAbove, counterparties),
    projects: onlyIf(canReadProjects, projects),
    employees,
    loadEmployeeFilter: () => setEmployeeFilterOpened(true),
  };
}
