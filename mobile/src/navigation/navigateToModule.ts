import { CommonActions, StackActions } from '@react-navigation/native';
import { queryClient } from '@/lib/queryClient';
import type { ModuleRouteKey, ModuleRouteParams } from './moduleRoutes';
import { moduleStackOf, rootNavigationRef } from './rootNavigation';

/** Covered screens stay mounted, so the stack can't grow with every tap on a tab. */
const MAX_MODULE_SCREENS = 20;

/**
 * The shell's navigate operation: the focused module is not opened twice, "dashboard" leads back
 * to the first screen, all else is pushed. False when the navigation is not there yet.
 */
export function navigateToModule(name: ModuleRouteKey, params?: ModuleRouteParams): boolean {
  if (!rootNavigationRef.isReady()) return false;
  const given = params && Object.keys(params).length > 0 ? params : undefined;
  const stack = moduleStackOf(rootNavigationRef.getRootState());
  if (!stack) {
    const routes = [{ name: 'dashboard' }, { name, params: given }].slice(
      0,
      name === 'dashboard' && !given ? 1 : 2,
    );
    rootNavigationRef.dispatch(
      CommonActions.reset({
        index: 0,
        routes: [{ name: 'Main', state: { index: routes.length - 1, routes } }],
      }),
    );
    return true;
  }
  const focused = stack.routes[stack.index ?? stack.routes.length - 1];
  if (given || focused?.name !== name) {
    rootNavigationRef.dispatch({ ...actionFor(name, given, stack.routes), target: stack.key });
  }
  return true;
}

function actionFor(
  name: ModuleRouteKey,
  params: ModuleRouteParams | undefined,
  [first]: readonly { name: string }[],
) {
  if (name !== 'dashboard' || params) return StackActions.push(name, params);
  // Whoever was sent to the tasks for want of a right has no dashboard below them.
  return first?.name === name
    ? StackActions.popToTop()
    : CommonActions.reset({ index: 0, routes: [{ name }] });
}

type HasTypedText = (routeKey?: string, recordId?: string) => boolean;
type ModuleStack = NonNullable<ReturnType<typeof moduleStackOf>>;

/**
 * The other screens stay as they are, and in their order: Android treats a screen that changes places
 * as one that closes, and the app would crash as soon as a list on it is sorted anew.
 */
function dropScreens(stack: ModuleStack, dropped: readonly unknown[]) {
  const routes = stack.routes.filter((route) => !dropped.includes(route));
  rootNavigationRef.dispatch({
    ...CommonActions.reset({ ...stack, routes, index: routes.length - 1 } as never),
    target: stack.key,
  });
}

/** Lets the oldest screens above the dashboard go, but not those with typed text. */
export function trimModuleStack(hasTypedText: HasTypedText) {
  const stack = moduleStackOf(rootNavigationRef.getRootState());
  if (!stack?.key) return;
  const last = stack.routes.length - 1;
  const spare = stack.routes
    .filter(({ key }, at) => at > 0 && at < last && !hasTypedText(key))
    .slice(0, Math.max(0, stack.routes.length - MAX_MODULE_SCREENS));
  if (spare.length > 0) dropScreens(stack, spare);
}

/**
 * Back to half-typed text in a covered screen of the module; false when there is none. Under a new
 * screen it would be out of sight, and the user would type it again. With `withinModule` not from
 * another module: for a closed card, which a push may have opened over the text. With `recordId` only
 * to text in the open card of that record, also when it isn't covered.
 */
export function returnToTypedText(
  name: ModuleRouteKey,
  hasTypedText: HasTypedText,
  { withinModule = false, recordId }: { withinModule?: boolean; recordId?: string } = {},
) {
  const stack = moduleStackOf(rootNavigationRef.getRootState());
  if (!stack?.key) return false;
  const typedIn = stack.routes.findLastIndex(({ key }) => hasTypedText(key));
  const above = stack.routes.slice(typedIn + 1);
  if (stack.routes[typedIn]?.name !== name) return false;
  if (recordId ? !hasTypedText(stack.routes[typedIn].key, recordId) : above.length === 0)
    return false;
  if (withinModule && above.some((route) => route.name !== name)) return false;
  dropScreens(stack, above);
  // A new screen would have refetched its lists too.
  void queryClient.refetchQueries({ type: 'active', stale: true }, { cancelRefetch: false });
  return true;
}
