import { useRoute } from '@react-navigation/native';
import { type ComponentType, lazy, useState } from 'react';
import { type ModuleRouteKey, moduleRoutes } from './moduleRoutes';
import { UnbuiltModuleScreen } from './UnbuiltModuleScreen';

/** The screens of the modules, each loaded when it is first opened. */
const built: Partial<Record<ModuleRouteKey, () => Promise<ComponentType>>> = {
  tasks: () => import('../features/tasks/TasksScreen').then((m) => m.TasksScreen),
  money: () => import('../features/money/MoneyScreen').then((m) => m.MoneyScreen),
  chronicle: () => import('../features/chronicle/ChronicleScreen').then((m) => m.ChronicleScreen),
  notificationSettings: () =>
    import('../features/notifications/NotificationSettingsScreen').then(
      (m) => m.NotificationSettingsScreen,
    ),
  interfaceDisplay: () =>
    import('../features/interfaceDisplay/InterfaceDisplayScreen').then(
      (m) => m.InterfaceDisplayScreen,
    ),
};

const loaded = new Map<ModuleRouteKey, ComponentType>();

/** Loads the code of a module, which makes its first opening as quick as any other. */
export async function loadModuleScreen(key: ModuleRouteKey) {
  const screen = loaded.get(key) ?? (await built[key]?.()) ?? UnbuiltModuleScreen;
  loaded.set(key, screen);
  return { default: screen };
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
