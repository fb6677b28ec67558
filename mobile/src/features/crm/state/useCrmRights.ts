import { useModuleAccess } from '@/access/useModuleAccess';
import { useAuthProfile } from '@/session/useAuthProfile';

export function useCrmRights() {
  const { profile } = useAuthProfile();
  const { canReadModule, canWriteModule } = useModuleAccess();
  const canWrite = canWriteModule('crm');
  const canWriteTasks = canWriteModule('tasks');
  const canReadFinance = canReadModule('finance');
  const canWriteFinance = canWriteModule('finance');
  return {
    profile,
    userId: profile?.user?.id ?? '',
    canWrite,
    canReadChronicle: canReadModule('chronicle'),
    canReadDocuments: canReadModule('documents'),
    canReadTasks: canReadModule('tasks'),
    canWriteTasks,
    canReadFinance,
    canWriteFinance,
    canReadProjects: canReadModule('projects'),
    canWriteProjects: canWriteModule('projects'),
    canManageDealLinks: canWrite && canReadFinance,
    canCreateContactTasks: canWrite && canWriteTasks,
    canCreateDealFromContact: canWriteFinance && (profile?.isManagerOrAbove ?? false),
  };
}

export type CrmRights = ReturnType<typeof useCrmRights>;
