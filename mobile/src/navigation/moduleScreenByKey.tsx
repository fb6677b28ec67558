import { type ComponentType, lazy } from 'react';
import { type ModuleRouteKey, moduleRoutes } from './moduleRoutes';
import { UnbuiltModuleScreen } from './UnbuiltModuleScreen';

/** The screens of the modules, each loaded when it is first opened. */
const built: Partial<Record<ModuleRouteKey, ComponentType>> = {
  tasks: lazy(() =>
    import('../features/tasks/TasksScreen').then((m) => ({ default: m.TasksScreen })),
  ),
  money: lazy(() =>
    import('../features/money/MoneyScreen').then((m) => ({ default: m.MoneyScreen })),
  ),
  chronicle: lazy(() =>
    import('../features/chronicle/ChronicleScreen').then((m) => ({ default: m.ChronicleScreen })),
  ),
  notificationSettings: lazy(() =>
    import('../features/notifications/NotificationSettingsScreen').then((m) => ({
      default: m.NotificationSettingsScreen,
    })),
  ),
  interfaceDisplay: lazy(() =>
    import('../features/interfaceDisplay/InterfaceDisplayScreen').then((m) => ({
      default: m.InterfaceDisplayScreen,
    })),
  ),
};

export const moduleScreenByKey = Object.fromEntries(
  moduleRoutes.map(({ key }) => [key, built[key] ?? UnbuiltModuleScreen]),
) as Record<ModuleRouteKey, ComponentType>;
