import { useQueryClient } from '@tanstack/react-query';
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { FailedState } from '@/components/lists/ListState';
import { useScreenFocused } from '@/navigation/useScreenFocused';
import { PROFILE_KEY, useAuthProfile } from '@/session/useAuthProfile';
import { space } from '@/theme/scale';
import { ScreenLayer } from './ScreenLayer';

/**
 * Wraps every module screen. A restored stack mounts all its screens at once: each renders only
 * when it first gains focus, and kept from then on.
 */
function ModuleScreenLayout({ children }: { children: ReactNode }) {
  const isFocused = useScreenFocused();
  const { profile, error } = useAuthProfile();
  const queryClient = useQueryClient();
  const [wasFocused, setWasFocused] = useState(isFocused);
  if (isFocused && !wasFocused) setWasFocused(true);
  if (!wasFocused) return null;
  // Without a profile nobody has any rights: the screen would deny what it merely doesn't know.
  const isProfileMissing = error && !profile;
  return (
    <ScreenLayer isCovered={!isFocused}>
      {isProfileMissing ? (
        <View style={styles.page}>
          <FailedState onRetry={() => queryClient.refetchQueries({ queryKey: PROFILE_KEY })} />
        </View>
      ) : (
        children
      )}
    </ScreenLayer>
  );
}

/** The navigation calls this as a function, not as a component: it can't have hooks of its own. */
export const moduleScreenLayout = ({ children }: { children: ReactNode }) => (
  <ModuleScreenLayout>{children}</ModuleScreenLayout>
);

const styles = StyleSheet.create({ page: { padding: space.l } });
