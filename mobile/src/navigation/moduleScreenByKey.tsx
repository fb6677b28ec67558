import { useRoute } from '@react-navigation/native';
import { type ComponentType, lazy, useState } from 'react';
import { type ModuleRouteKey, moduleRoutes } from './moduleRoutes';
import { UnbuiltModuleScreen } from './UnbuiltModuleScreen';

/** The screens of the modules, each loaded when it is first opened. */
const built: Partial<Record<ModuleRouteKey, () => Promise<ComponentType>>> = {
  tasks: () => import('@/features/tasks/TasksScreen').then((m) => m.TasksScreen),
  money: () => import('@/features/money/MoneyScreen').then((m) => m.MoneyScreen),
  chronicle: () => import('@/features/chronicle/ChronicleScreen').then((m) => m.ChronicleScreen),
  notificationSettings: () =>
    import('@/features/notifications/NotificationSettingsScreen').then(
      (m) => m.NotificationSettingsScreen,
    ),
  interfaceDisplay: () =>
    import('@/features/interfaceDisplay/InterfaceDisplayScreen').then(
      (m) => m.InterfaceDisplayScreen,
    ),
};

/** Modules that ask for their first rows as they are loaded, and when those are there. */
const firstRows: Partial<Record<ModuleRouteKey, () => Promise<unknown>>> = {
  tasks: () => import('@/features/tasks/TasksScreen').then((m) => m.firstRows),
  money: () => import('@/features/money/MoneyScreen').then((m) => m.firstRows),
};

const loaded = new Map<ModuleRouteKey, ComponentType>();

async function loadModuleScreen(key: ModuleRouteKey) {
  const screen = loaded.get(key) ?? (await built[key]?.()) ?? UnbuiltModuleScreen;
  loaded.set(key, screen);
  return { default: screen };
}

/** Loads a module before it is first opened. Gives its screen if that then has rows to draw. */
export async function prepareModuleScreen(key: ModuleRouteKey) {
  if (loaded.has(key)) return null;
  const { default: screen } = await loadModuleScreen(key);
  const rows = firstRows[key];
  if (!rows) return null;
  await rows();
  return screen;
}

function ModuleScreen() {
  const key = useRoute().name as ModuleRouteKey;
  // Of one kind for as long as it is shown: with another one the screen would begin anew.
  const [Screen] = useState(() => loaded.get(key) ?? lazy(() => loadModuleScreen(key)));
  return <Screen />;
}

export const moduleScreenByKey = Object.fromEntries(
  moduleRoutes.map(({ key }): [string, ComponentType] => [
    key,
    built[key] ? ModuleScreen : UnbuiltModuleScreen,
  ]),
) as Record<ModuleRouteKey, ComponentType>;
