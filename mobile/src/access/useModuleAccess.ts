import { useMemo } from 'react';
import { useAuthProfile } from '@/session/useAuthProfile';
import { effectiveCanReadModule, effectiveCanWriteModule, type ModuleKey } from './moduleAccess';

/** The rights of the signed-in user; everything is refused until the profile is there. */
export function useModuleAccess() {
  const { profile } = useAuthProfile();
  const role = profile?.roleInCompany ?? null;
  const moduleAccess = profile?.currentModuleAccess ?? null;
  return useMemo(
    () => ({
      role,
      moduleAccess,
      canReadModule: (key: ModuleKey) => effectiveCanReadModule(role, moduleAccess, key),
      canWriteModule: (key: ModuleKey) => effectiveCanWriteModule(role, moduleAccess, key),
      isViewer: role === 'viewer',
    }),
    [role, moduleAccess],
  );
}
