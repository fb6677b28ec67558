import { useModuleAccess } from '@/access/useModuleAccess';
import { useAuthProfile } from '@/session/useAuthProfile';

export type DealRights = ReturnType<typeof useDealRights>;

export function useDealRights() {
  const { profile } = useAuthProfile();
  const { canReadModule, canWriteModule } = useModuleAccess();
  const isManagerOrAbove = profile?.isManagerOrAbove ?? false;
  const canWriteDeals = canWriteModule('deals');
  return {
    canReadDeals: canReadModule('deals'),
    isManagerOrAbove,
    canWriteDeals,
    canManageDeals: isManagerOrAbove && canWriteDeals,
    canDeleteDeals: Boolean(profile?.isOwnerOrAdmin) && canWriteDeals,
    documentsReadOnly: !canWriteModule('documents'),
  };
}
