import { useSyncExternalStore } from 'react';
import { SafeAreaView } from 'react-native-safe-area-context';
import { logout } from '@/lib/apiClient';
import { isModuleRouteKey, type ModuleRouteKey } from '@/navigation/moduleRoutes';
import { moduleStackOf, rootNavigationRef } from '@/navigation/rootNavigation';
import { clearPersistedNavigationState } from '@/session/navigationPersistence';
import { useAppTheme } from '@/theme/ThemeProvider';
import { AppTabs } from './AppTabs';

function activeModuleKey(): ModuleRouteKey {
  if (!rootNavigationRef.isReady()) return 'dashboard';
  const stack = moduleStackOf(rootNavigationRef.getRootState());
  const name = stack?.routes[stack.index ?? stack.routes.length - 1]?.name;
  return isModuleRouteKey(name) ? name : 'dashboard';
}

function onNavigationChange(changed: () => void) {
  const stops = [
    rootNavigationRef.addListener('state', changed),
    rootNavigationRef.addListener('ready', changed),
  ];
  return () => {
    for (const stop of stops) stop();
  };
}

async function signOut() {
  await clearPersistedNavigationState();
  // The session is over on this device even if the request fails.
  await logout().catch(() => undefined);
}

export function AuthenticatedMainScreen() {
  const { mode, setMode } = useAppTheme();
  const active = useSyncExternalStore(onNavigationChange, activeModuleKey);
  return (
    <SafeAreaView edges={['left', 'right']} style={{ flex: 1 }}>
      <AppTabs activeModuleKey={active} mode={mode} setMode={setMode} onLogout={signOut} />
    </SafeAreaView>
  );
}
