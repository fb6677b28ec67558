import { type NavigationProp, type ParamListBase, StackActions } from '@react-navigation/native';
import type { ModuleRouteKey, ModuleRouteParams } from './moduleRoutes';

/**
 * Opens a module on top of the screen that asks, also when it is the same one. The shell's own
 * `navigateToModule` has rules about that; this has none.
 */
export const pushModule = (
  navigation: Pick<NavigationProp<ParamListBase>, 'dispatch'>,
  screen: ModuleRouteKey,
  params?: ModuleRouteParams,
) => navigation.dispatch(StackActions.push(screen, params));
