import { effectiveCanReadMoneySection } from '@/access/moduleAccess';
import { useModuleAccess } from '@/access/useModuleAccess';
import { useAuthProfile } from '@/session/useAuthProfile';

export type MoneyRights = ReturnType<typeof useMoneyRights>;

export function useMoneyRights() {
  const { profile } = useAuthProfile();
  const { role, moduleAccess, canReadModule, canWriteModule } = useModuleAccess();
  const canWriteFinance = canWriteModule('finance');
  const isManagerOrAbove = profile?.isManagerOrAbove ?? false;
  return {
    profile,
    canReadMoney: effectiveCanReadMoneySection(role, moduleAccess),
    canReadProjects: canReadModule('projects'),
    canWriteFinance,
    canWriteDeals: canWriteModule('deals'),
    isOwnerOrAdmin: profile?.isOwnerOrAdmin ?? false,
    isManagerOrAbove,
    /** Viewers count as employees here: both see their cash shift. */
    isEmployee: role === 'employee' || role === 'viewer',
    /** May edit and delete any operation or article. */
    canManageMoney: canWriteFinance && isManagerOrAbove,
  };
}
