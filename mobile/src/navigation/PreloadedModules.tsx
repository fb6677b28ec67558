import { type ComponentType, useEffect, useState } from 'react';
import type { ModuleRouteKey } from './moduleRoutes';
import { prepareModuleScreen } from './moduleScreenByKey';
import { Rehearsal } from './Rehearsal';

/** The first screen must have come to rest by then. */
const REST_MS = 600;
/** One at a time, with room for taps between them. */
const APART_MS = 200;

/** Gets the modules that are opened most ready, so that their first opening is no slower. */
export function PreloadedModules({ keys }: { keys: readonly ModuleRouteKey[] }) {
  return keys.map((key, index) => (
    <PreloadedModule key={key} name={key} afterMs={REST_MS + index * APART_MS} />
  ));
}

function PreloadedModule({ name, afterMs }: { name: ModuleRouteKey; afterMs: number }) {
  const [Screen, setScreen] = useState<ComponentType | null>(null);
  useEffect(() => {
    const timer = setTimeout(async () => {
      // What can't be loaded now is tried again when it is opened, where a failure can be told.
      const screen = await prepareModuleScreen(name).catch(() => null);
      if (screen) setScreen(() => screen);
    }, afterMs);
    return () => clearTimeout(timer);
  }, [name, afterMs]);
  if (!Screen) return null;
  return (
    <Rehearsal>
      <Screen />
    </Rehearsal>
  );
}
