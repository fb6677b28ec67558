import { SafeAreaView } from 'react-native-safe-area-context';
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
  return (
    <SafeAreaView edges={['left', 'right']} style={{ flex: 1 }}>
      <AppTabs modules={modules} mode={mode} setMode={setMode} onLogout={signOut} />
    </SafeAreaView>
  );
}
