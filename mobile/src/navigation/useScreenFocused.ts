import { NavigationContext } from '@react-navigation/native';
import { useContext, useSyncExternalStore } from 'react';

/**
 * False while another screen covers this one. Covered screens stay mounted, so modals and back
 * handlers check this; for polling use `usePollInterval`.
 * Outside the navigation, and in the shell around the modules, it is always true.
 * Without `isNeeded` it is always false, so covering the screen doesn't re-render the caller.
 */
export function useScreenFocused(isNeeded = true): boolean {
  const navigation = useContext(NavigationContext);
  return useSyncExternalStore(
    (changed) => {
      const unsubscribe = [
        navigation?.addListener('focus', changed),
        navigation?.addListener('blur', changed),
      ];
      return () => {
        for (const stop of unsubscribe) stop?.();
      };
    },
    () => isNeeded && (navigation?.isFocused() ?? true),
  );
}
