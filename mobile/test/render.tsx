import { NavigationContainer } from '@react-navigation/native';
import type { QueryKey } from '@tanstack/react-query';
import { defaultScheduler, notifyManager } from '@tanstack/react-query';
import { configure, render, renderHook } from '@testing-library/react-native';
import type { ReactElement, ReactNode } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { SystemAlertHost } from '@/components/modals/SystemAlertHost';
import { keyFamilies, otherFamilies } from '@/data/keyFamilies';
import { FilePreviewProvider } from '@/files/FilePreviewProvider';
import { QueryProvider } from '@/lib/QueryProvider';
import { isUnder, queryClient } from '@/lib/queryClient';
import { resetSessionStores } from '@/session/sessionStore';
import { ThemeProvider } from '@/theme/ThemeProvider';

// The tests share a machine with a bundler and a browser: the usual second is too short there.
configure({ asyncUtilTimeout: 10_000 });

// A test waits for the response itself: it must not have to wait for the next frame too.
notifyManager.setScheduler(defaultScheduler);

// A cached query would keep jest alive for minutes, and the next test would start with its data.
afterEach(() => {
  const families = [...Object.values<QueryKey[]>(keyFamilies).flat(), ...otherFamilies];
  const unknown = queryClient.getQueryCache().findAll({
    predicate: (query) => !isUnder(families, query),
  });
  queryClient.clear();
  // What a test has left running would make the next one wait for its turn.
  resetSessionStores();
  // A change would not refetch them: each needs a line in data/keyFamilies.
  expect(unknown.map(({ queryKey }) => queryKey)).toEqual([]);
});

const metrics = {
  frame: { x: 0, y: 0, width: 412, height: 915 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};

function Services({ children }: { children: ReactNode }) {
  return (
    <SafeAreaProvider initialMetrics={metrics}>
      <ThemeProvider>
        <QueryProvider>
          <FilePreviewProvider>{children}</FilePreviewProvider>
          <SystemAlertHost />
        </QueryProvider>
      </ThemeProvider>
    </SafeAreaProvider>
  );
}

const Providers = ({ children }: { children: ReactNode }) => (
  <Services>
    <NavigationContainer>{children}</NavigationContainer>
  </Services>
);

/** Renders below the app's providers, with the real cache. Only the network is to be faked. */
export const renderInApp = (element: ReactElement) => render(element, { wrapper: Providers });

export const renderHookInApp = <Result, Props>(hook: (props: Props) => Result) =>
  renderHook(hook, { wrapper: Providers });

/** For what brings a navigation container of its own. */
export const renderBare = (element: ReactElement) => render(element, { wrapper: Services });
