import { CommonActions, StackActions } from '@react-navigation/native';
import type { ModuleRouteKey, ModuleRouteParams } from './moduleRoutes';
import { moduleStackOf, rootNavigationRef } from './rootNavigation';

/** Unlike `navigateToModule`, this always adds a screen. */
export function pushModule(screen: ModuleRouteKey, params?: ModuleRouteParams) {
  if (!rootNavigationRef.isReady()) return;
  const stack = moduleStackOf(rootNavigationRef.getRootState());
  if (stack?.key) {
    rootNavigationRef.dispatch({ ...StackActions.push(screen, params), target: stack.key });
  } else {
    // The shell has only just mounted, and the dashboard still belongs below the screen.
    rootNavigationRef.dispatch(CommonActions.navigate('Main', { screen, params, initial: false }));
  }
}
