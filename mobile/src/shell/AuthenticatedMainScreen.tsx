import { logout } from '@/lib/apiClient';
import { clearPersistedNavigationState } from '@/session/navigationPersistence';
import { useAppTheme } from '@/theme/ThemeProvider';
import { AppTabs } from './AppTabs';
import type { OpenedModule } from './ModuleNavigator';

async function signOut() {
  await clearPersistedNavigationState();
  // The session is over on this device even if the request fails.
  await logout().catch(() => undefined);
}

export function AuthenticatedMainScreen({ modules }: { modules: readonly OpenedModule[] }) {
  const { mode, setMode } = useAppTheme();
  return <AppTabs modules={modules} mode={mode} setMode={setMode} onLogout={signOut} />;
}
