import { useEffect } from 'react';
import { useModuleAccess } from '@/access/useModuleAccess';
import type { ModuleRouteKey } from '@/navigation/moduleRoutes';
import { prefetchByKey } from '@/navigation/moduleScreenByKey';

/** Prefetches a module's first rows once it has a tab and the user's rights allow reading it. */
export function usePrefetchTab(key: keyof typeof prefetchByKey, tabs: readonly ModuleRouteKey[]) {
  const { canReadModule } = useModuleAccess();
  const { right, run } = prefetchByKey[key];
  const isWanted = tabs.includes(key) && canReadModule(right);
  useEffect(() => {
    // A failure is reported by the screen, which loads the same code and data when it opens.
    if (isWanted) run().catch(() => undefined);
  }, [run, isWanted]);
}
