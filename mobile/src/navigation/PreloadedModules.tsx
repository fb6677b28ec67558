import { Activity, type ComponentType, useEffect, useState } from 'react';
import { ScreenGuard } from '../shell/ScreenGuard';
import type { ModuleRouteKey } from './moduleRoutes';
import { prepareModuleScreen } from './moduleScreenByKey';
import { moduleStackOf, rootNavigationRef } from './rootNavigation';

/** The first screen must have come to rest by then. */
const REST_MS = 600;
/** One at a time, with room for taps between them. */
const APART_MS = 200;
/** A hidden screen can't tell when it is drawn: a device that needs longer has better things to do. */
const REHEARSAL_MS = 5_000;

/** Gets the modules that are opened most ready, so that their first opening is no slower. */
export function PreloadedModules({ keys }: { keys: readonly ModuleRouteKey[] }) {
  return keys.map((key, index) => (
    <PreloadedModule key={key} name={key} afterMs={REST_MS + index * APART_MS} />
  ));
}

/**
 * Loads a module, and draws it once where nobody sees it: code that runs for the first time and styles
 * that are still to be made were a quarter of an opening. React draws what is hidden only while it is
 * idle and runs none of its effects, so this screen asks for nothing. It is thrown away, not shown
 * later: the one that the user opens begins with what is true then.
 */
function PreloadedModule({ name, afterMs }: { name: ModuleRouteKey; afterMs: number }) {
  const [Screen, setScreen] = useState<ComponentType | null>(null);
  useEffect(() => {
    let isCurrent = true;
    const timer = setTimeout(async () => {
      // What can't be loaded now is tried again when it is opened, where a failure can be told.
      const screen = await prepareModuleScreen(name).catch(() => null);
      if (isCurrent && !isOpen(name)) setScreen(() => screen);
    }, afterMs);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [name, afterMs]);
  useEffect(() => {
    if (!Screen) return;
    const timer = setTimeout(() => setScreen(null), REHEARSAL_MS);
    return () => clearTimeout(timer);
  }, [Screen]);
  if (!Screen) return null;
  return (
    <Activity mode="hidden">
      <ScreenGuard>
        <Screen />
      </ScreenGuard>
    </Activity>
  );
}

function isOpen(name: ModuleRouteKey) {
  if (!rootNavigationRef.isReady()) return false;
  return moduleStackOf(rootNavigationRef.getRootState())?.routes.at(-1)?.name === name;
}
