import { type ReactNode, Suspense, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { SkeletonRows } from '../components/Skeleton';
import { useScreenInFront } from '../navigation/useScreenInFront';
import { space } from '../theme/scale';
import { ScreenGuard } from './ScreenGuard';

/**
 * Around every module screen. A restored stack mounts all its screens at once: each is built only
 * when it first comes to the front, and kept from then on.
 */
function ModuleScreenLayout({ children }: { children: ReactNode }) {
  const inFront = useScreenInFront();
  const [wasInFront, setWasInFront] = useState(inFront);
  if (inFront && !wasInFront) setWasInFront(true);
  if (!wasInFront) return null;
  return (
    <ScreenGuard>
      <Suspense
        fallback={
          <View style={styles.loading}>
            <SkeletonRows count={6} />
          </View>
        }
      >
        {children}
      </Suspense>
    </ScreenGuard>
  );
}

/** The navigation calls this as a function, not as a component: it can't have hooks of its own. */
export const moduleScreenLayout = ({ children }: { children: ReactNode }) => (
  <ModuleScreenLayout>{children}</ModuleScreenLayout>
);

const styles = StyleSheet.create({ loading: { padding: space.l } });
