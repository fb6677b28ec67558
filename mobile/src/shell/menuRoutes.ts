import type { UsageMode } from '@/access/companySettings';
import {
  MOBILE_MENU_EXCLUDED_ROUTE_KEYS,
  type ModuleRoute,
  type ModuleRouteKey,
  moduleRoutes,
} from '@/navigation/moduleRoutes';

const PRIMARY_TABS: readonly ModuleRouteKey[] = ['dashboard', 'money', 'tasks', 'people'];
const MAX_MORE_ITEMS = 8;

const HIDDEN_BY_MODE: Record<UsageMode, readonly ModuleRouteKey[]> = {
  full: [],
  people_focus: ['money'],
  money_only: ['tasks', 'projects', 'people'],
};

type MenuInput = {
  usageMode: UsageMode;
  isOwnerOrAdmin: boolean;
  navVisible: (key: ModuleRouteKey) => boolean;
};

/** Which modules the bar, the "Еще" sheet and the drawer offer to this user. */
export function menuRoutes({ usageMode, isOwnerOrAdmin, navVisible }: MenuInput) {
  const isOffered = (key: ModuleRouteKey) =>
    !HIDDEN_BY_MODE[usageMode].includes(key) &&
    (key !== 'company' || isOwnerOrAdmin) &&
    navVisible(key);
  const visible: ModuleRoute[] = moduleRoutes.filter(({ key }) => isOffered(key));
  const drawer = visible.filter(({ key }) => !MOBILE_MENU_EXCLUDED_ROUTE_KEYS.has(key));
  const primary = PRIMARY_TABS.filter(isOffered);
  const more = drawer.filter(({ key }) => !primary.includes(key)).slice(0, MAX_MORE_ITEMS);
  return { visible, drawer, primary, more };
}
