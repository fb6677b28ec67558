import { SafeAreaProvider } from 'react-native-safe-area-context';
import { SystemAlertHost } from './src/components/SystemAlertHost';
import { FilePreviewProvider } from './src/files/FilePreviewProvider';
import { QueryProvider } from './src/lib/QueryProvider';
import { AppRoot } from './src/navigation/AppRoot';
import { dropDataWhenSessionChanges } from './src/session/dropSessionData';
import { restoreSession } from './src/session/restoreSession';
import { ThemeProvider } from './src/theme/ThemeProvider';
import { ToastHost } from './src/toast/ToastHost';

dropDataWhenSessionChanges();
void restoreSession();

export function App() {
  return (
    <SafeAreaProvider>
      <ThemeProvider>
        <QueryProvider>
          <ToastHost>
            <FilePreviewProvider>
              <AppRoot />
            </FilePreviewProvider>
            <SystemAlertHost />
          </ToastHost>
        </QueryProvider>
      </ThemeProvider>
    </SafeAreaProvider>
  );
}
