import { useNavigation, useRoute } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';
import type { ModuleRouteParams } from './moduleRoutes';

/**
 * Hands a module screen the parameters that it was opened with, once and while it is focused, and
 * removes them from its route, so that coming back does not repeat their action.
 */
export function useRouteParamsOnce<Name extends keyof ModuleRouteParams>(
  names: readonly Name[],
  act: (params: Pick<ModuleRouteParams, Name>) => void,
) {
  const navigation = useNavigation();
  const params = useRoute().params as ModuleRouteParams | undefined;
  const run = useEffectEvent(() => {
    const given = names.filter((name) => params?.[name] !== undefined);
    if (!params || given.length === 0) return;
    const picked = Object.fromEntries(given.map((name) => [name, params[name]]));
    const cleared = Object.fromEntries(given.map((name) => [name, undefined]));
    navigation.setParams(cleared as never);
    act(picked as Pick<ModuleRouteParams, Name>);
  });
  // A listener, because the focus as state would re-render the whole screen when it is covered.
  // biome-ignore lint/correctness/useExhaustiveDependencies: new parameters need a new run.
  useEffect(() => {
    if (!navigation.isFocused()) return navigation.addListener('focus', () => run());
    run();
  }, [navigation, params]);
}
