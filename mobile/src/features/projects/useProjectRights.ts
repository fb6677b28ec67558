import { useModuleAccess } from '@/access/useModuleAccess';
import { useAuthProfile } from '@/session/useAuthProfile';

export function useProjectRights() {
  const { profile } = useAuthProfile();
  const { canReadModule, canWriteModule } = useModuleAccess();
  const canWriteProjects = canWriteModule('projects');
  const isManagerOrAbove = profile?.isManagerOrAbove ?? false;
  return {
    userId: String(profile?.user?.id ?? ''),
    isManagerOrAbove,
    canReadProjects: canReadModule('projects'),
    canWriteProjects,
    /** Creates, edits, archives and deletes projects, and chooses their members. */
    canManageProjects: isManagerOrAbove && canWriteProjects,
    canReadDocuments: canReadModule('documents'),
    canWriteDocuments: canWriteModule('documents'),
    canReadMoney: canReadModule('finance') || canReadModule('deals'),
    canWriteToClients: canWriteModule('crm') || canWriteProjects,
  };
}

export type ProjectRights = ReturnType<typeof useProjectRights>;
