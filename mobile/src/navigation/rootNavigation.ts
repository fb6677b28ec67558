import {
  createNavigationContainerRef,
  type NavigationState,
  type PartialState,
} from '@react-navigation/native';
import type { ModuleRouteKey, ModuleRouteParams } from './moduleRoutes';

export type RootStackParams = {
  auth: undefined;
  Main: { screen: ModuleRouteKey; params?: ModuleRouteParams } | undefined;
};

/** For navigating from outside the navigator's components. */
export const rootNavigationRef = createNavigationContainerRef<RootStackParams>();

type AnyState = NavigationState | PartialState<NavigationState>;

/** The stack of module screens inside "Main"; nothing until it has been built. */
export function moduleStackOf(root: AnyState | undefined): AnyState | undefined {
  const focused = root?.routes[root.index ?? root.routes.length - 1];
  return focused?.name === 'Main' ? focused.state : undefined;
}
