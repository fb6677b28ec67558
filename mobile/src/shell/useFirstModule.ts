import { useEffect, useEffectEvent } from 'react';
import type { ModuleRouteKey } from '@/navigation/moduleRoutes';
import { navigateToModule } from '@/navigation/navigateToModule';
import { useAuthStore } from '@/session/authStore';
import { useAuthProfile } from '@/session/useAuthProfile';
import { useShownInterface } from '@/uiVisibility/useUiVisibility';

/**
 * Opens the module with which a session begins: the one that a sign-up names, and the first tab for
 * an employee, who may read neither the dashboard nor the company.
 */
export function useFirstModule(activeKey: ModuleRouteKey, firstTab: ModuleRouteKey | undefined) {
  const isKnown = useAuthProfile().profile !== null;
  const { catalog } = useShownInterface();
  const signUpKey = useAuthStore((state) => state.pendingInitialModuleKey);
  const open = useEffectEvent(() => {
    const isStart = activeKey === 'dashboard' || activeKey === 'company';
    const isRefused = isKnown && isStart && !catalog.nav.some(({ key }) => key === activeKey);
    const first = signUpKey ?? (isRefused && firstTab);
    if (first) navigateToModule(first);
    if (signUpKey) useAuthStore.getState().setPendingInitialModuleKey(null);
  });
  useEffect(() => {
    if (!isKnown && !signUpKey) return;
    // The navigation is ready after its first render.
    const frame = requestAnimationFrame(open);
    return () => cancelAnimationFrame(frame);
  }, [isKnown, signUpKey]);
}
