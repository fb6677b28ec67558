import { useModuleAccess } from '@/access/useModuleAccess';
import { useAuthProfile } from '@/session/useAuthProfile';

export function useTaskRights() {
  const { profile } = useAuthProfile();
  const { canReadModule, canWriteModule } = useModuleAccess();
  const canWriteTasks = canWriteModule('tasks');
  const canReadProjects = canReadModule('projects');
  const isManagerOrAbove = profile?.isManagerOrAbove ?? false;
  return {
    canReadTasks: canReadModule('tasks'),
    canWriteTasks,
    canReadProjects,
    isManagerOrAbove,
    canMoveTasks: isManagerOrAbove && canWriteTasks && canReadProjects,
    isOwnerOrAdmin: profile?.isOwnerOrAdmin ?? false,
    currentUserId: profile?.user?.id,
    defaultLegalEntityId: profile?.defaultLegalEntityId ?? '',
  };
}

export type TaskRights = ReturnType<typeof useTaskRights>;
