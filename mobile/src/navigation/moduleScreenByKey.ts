import type { ModuleKey } from '@/access/moduleAccess';
import { type LazyScreen, lazyScreen } from '@/components/layout/lazyScreen';
import type { ModuleRouteKey } from './moduleRoutes';

/** The screen of each module, loaded when it is first opened. */
export const moduleScreenByKey: Record<ModuleRouteKey, LazyScreen> = {
  dashboard: lazyScreen(() =>
    import('@/features/dashboard/DashboardScreen').then((m) => m.DashboardScreen),
  ),

  advisor: lazyScreen(() => import('@/features/advisor').then((m) => m.AdvisorScreen)),

  money: lazyScreen(() => import('@/features/money/MoneyScreen').then((m) => m.MoneyScreen)),

  tasks: lazyScreen(() => import('@/features/tasks/TasksScreen').then((m) => m.TasksScreen)),

  deals: lazyScreen(() =>
    import('@/features/deals/DealsModuleScreen').then((m) => m.DealsModuleScreen),
  ),

  projects: lazyScreen(() =>
    import('@/features/projects/ProjectsScreen').then((m) => m.ProjectsScreen),
  ),

  presentations: lazyScreen(() =>
    import('@/features/presentations/PresentationsScreen').then((m) => m.PresentationsScreen),
  ),

  people: lazyScreen(() => import('@/features/people').then((m) => m.PeopleScreen)),

  documents: lazyScreen(() =>
    import('@/features/documents/DocumentsScreen').then((m) => m.DocumentsScreen),
  ),

  directories: lazyScreen(() =>
    import('@/features/directories/DirectoriesScreen').then((m) => m.DirectoriesScreen),
  ),

  inventory: lazyScreen(() =>
    import('@/features/inventory/InventoryModuleScreen').then((m) => m.InventoryModuleScreen),
  ),

  crm: lazyScreen(() => import('@/features/crm/CrmModuleScreen').then((m) => m.CrmModuleScreen)),

  training: lazyScreen(() =>
    import('@/features/training/TrainingScreen').then((m) => m.TrainingScreen),
  ),

  fiscal: lazyScreen(() =>
    import('@/features/fiscal/FiscalModuleScreen').then((m) => m.FiscalModuleScreen),
  ),

  marketplace: lazyScreen(() =>
    import('@/features/marketplace/MarketplaceModuleScreen').then((m) => m.MarketplaceModuleScreen),
  ),

  onec: lazyScreen(() =>
    import('@/features/onec/OnecModuleScreen').then((m) => m.OnecModuleScreen),
  ),

  reports: lazyScreen(() =>
    import('@/features/reports/ReportsModuleScreen').then((m) => m.ReportsModuleScreen),
  ),

  import: lazyScreen(() =>
    import('@/features/import/ImportModuleScreen').then((m) => m.ImportModuleScreen),
  ),

  integrations: lazyScreen(() =>
    import('@/features/integrations/IntegrationsModuleScreen').then(
      (m) => m.IntegrationsModuleScreen,
    ),
  ),

  company: lazyScreen(() =>
    import('@/features/company/CompanyScreen').then((m) => m.CompanyScreen),
  ),

  storage: lazyScreen(() =>
    import('@/features/storage/CompanyDiskScreen').then((m) => m.CompanyDiskScreen),
  ),

  profile: lazyScreen(() =>
    import('@/features/profile/ProfileScreen').then((m) => m.ProfileScreen),
  ),

  notificationSettings: lazyScreen(() =>
    import('@/features/notifications/NotificationSettingsScreen').then(
      (m) => m.NotificationSettingsScreen,
    ),
  ),

  interfaceDisplay: lazyScreen(() =>
    import('@/features/interfaceDisplay/InterfaceDisplayScreen').then(
      (m) => m.InterfaceDisplayScreen,
    ),
  ),

  loginHistory: lazyScreen(() =>
    import('@/features/loginHistory/LoginHistoryScreen').then((m) => m.LoginHistoryScreen),
  ),

  chronicle: lazyScreen(() =>
    import('@/features/chronicle/ChronicleScreen').then((m) => m.ChronicleScreen),
  ),
};

type Prefetch = { right: ModuleKey; run: () => Promise<unknown> };

/** Loads the first rows of a tab ahead of time. The shell runs it only if the user has the right. */
export const prefetchByKey = {
  money: {
    right: 'finance',
    run: () => import('@/features/money/prefetchMoney').then((m) => m.prefetchMoney()),
  },

  tasks: {
    right: 'tasks',
    run: () => import('@/features/tasks/prefetchTasks').then((m) => m.prefetchTasks()),
  },
} satisfies Partial<Record<ModuleRouteKey, Prefetch>>;
