import { NavigationRouteContext } from '@react-navigation/native';
import { useContext, useEffect } from 'react';

/** By key, the screens with a result that no other one shows. */
export const resultScreens = new Set<string>();

/** For such a screen, once it has that result: no way to another module closes it. */
export function useKeepOpen(hasResult: boolean) {
  const screenKey = useContext(NavigationRouteContext)?.key ?? '';
  useEffect(() => {
    if (hasResult) resultScreens.add(screenKey);
    return () => void resultScreens.delete(screenKey);
  }, [screenKey, hasResult]);
}
