import { useEffect } from 'react';
import type { ModuleRouteKey } from './moduleRoutes';
import { loadModuleScreen } from './moduleScreenByKey';

/** The first screen must have come to rest by then. */
const REST_MS = 1_000;

/** Loads the code of the modules that are opened most, so that their first opening is no slower. */
export function usePreloadedModules(keys: readonly ModuleRouteKey[]) {
  const wanted = keys.join();
  useEffect(() => {
    const timers = wanted.split(',').map((key, index) =>
      // One at a time, with room for taps between them.
      setTimeout(
        () => void loadModuleScreen(key as ModuleRouteKey).catch(() => undefined),
        REST_MS + index * 200,
      ),
    );
    return () => timers.forEach(clearTimeout);
  }, [wanted]);
}
