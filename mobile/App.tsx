import { Dimensions } from 'react-native';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { SystemAlertHost } from './src/components/modals/SystemAlertHost';
import { FilePreviewProvider } from './src/files/FilePreviewProvider';
import { QueryProvider } from './src/lib/QueryProvider';
import { AppRoot } from './src/shell/AppRoot';
import { ThemeProvider } from './src/theme/ThemeProvider';
import { ToastHost } from './src/toast/ToastHost';

// Without initial metrics nothing renders until the insets have been measured.
const metrics = initialWindowMetrics ?? {
  insets: { top: 0, right: 0, bottom: 0, left: 0 },
  frame: { x: 0, y: 0, ...Dimensions.get('window') },
};

export function App() {
  return (
    <SafeAreaProvider initialMetrics={metrics}>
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
