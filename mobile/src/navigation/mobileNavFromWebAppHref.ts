import { getNavKeyForRoute } from '@/uiPreferences/interfaceCatalog';
import { type InventorySectionKey, isModuleRouteKey, type MobileNavTarget } from './moduleRoutes';
import { navTarget, resolveChronicleMobileTarget } from './resolveChronicleMobileTarget';

const PERIOD_TYPES = ['day', 'week', 'month', 'year'] as const;
const INVENTORY_SECTIONS: readonly InventorySectionKey[] = [
  'warehouses',
  'products',
  'balances',
  'receipt',
  'adjustment',
  'shipments',
];

/** The module screen behind a link of the company's web app; null when the app has none. */
export function mobileNavFromWebAppHref(href: string): MobileNavTarget | null {
  const text = href.trim();
  if (!text) return null;
  let url: URL;
  try {
    url = text.startsWith('http') ? new URL(text) : new URL(text, 'https://app.invalid');
  } catch {
    return null;
  }
  const [section = '', item] = url.pathname
    .replace(/^\/app\/?/, '')
    .split('/')
    .filter(Boolean);
  const raw = (name: string) => url.searchParams.get(name) ?? undefined;
  const trimmed = (name: string) => raw(name)?.trim() || undefined;
  const firstOf = (...names: string[]) => names.map(trimmed).find(Boolean);

  switch (section) {
    case 'money':
      return navTarget('money', {
        from: raw('from'),
        to: raw('to'),
        legalEntityId: raw('legalEntityId'),
        periodType: PERIOD_TYPES.find((type) => type === raw('periodType')),
      });
    case 'tasks':
      return navTarget('tasks', {
        highlightTaskId: raw('highlight') ?? raw('highlightTaskId') ?? item?.trim(),
      });
    case 'documents':
      if (trimmed('open') === 'leads-registry') {
        return navTarget('documents', { open: 'leads-registry' });
      }
      if (raw('open') === 'deals-registry') {
        return navTarget('deals', { counterpartyId: trimmed('counterpartyId') });
      }
      if (raw('open') === 'goods-registry') {
        return navTarget('inventory', { openSection: 'products' });
      }
      return navTarget('documents', {
        counterpartyId: trimmed('counterpartyId'),
        highlightEmailId: trimmed('emailId'),
        highlightDocId: raw('highlight'),
      });
    case 'people':
      return navTarget('people', { editEmployee: raw('editEmployee') });
    case 'deals':
      return navTarget('deals', {
        counterpartyId: trimmed('counterpartyId'),
        openDealId: trimmed('dealId'),
        highlightEmailId: trimmed('emailId'),
      });
    case 'projects':
      return navTarget(
        'projects',
        item ? { openProjectId: item, highlightEmailId: trimmed('emailId') } : {},
      );
    case 'presentations':
      return navTarget('presentations', { openPresentationId: item });
    case 'ai':
      return item === 'settings' ? null : { screen: 'advisor' };
    case 'notifications':
      return item === 'settings' ? { screen: 'notificationSettings' } : null;
    case 'inventory':
      return navTarget('inventory', {
        warehouseId: trimmed('warehouseId'),
        highlightProductId: firstOf('highlightProductId', 'productId'),
        openSection: INVENTORY_SECTIONS.find((known) => known === trimmed('openSection')),
      });
    case 'crm':
      if (item === 'inbox') return navTarget('crm', { openCommunicationsInbox: true });
      return navTarget('crm', {
        openContactId: firstOf('contactId', 'contact', 'highlightContactId'),
        highlightEmailId: trimmed('emailId'),
      });
    case 'communications': {
      const openContactId = firstOf('contactId', 'highlightContactId', 'contact');
      return navTarget(
        'crm',
        openContactId ? { openContactId } : { openCommunicationsInbox: true },
      );
    }
    default: {
      const key = getNavKeyForRoute(`/app/${section}`);
      return isModuleRouteKey(key) ? { screen: key } : null;
    }
  }
}

/** Where to go after the user has confirmed an action that the advisor proposed. */
export function mobileNavAfterAdvisorConfirm(result: object | null): MobileNavTarget | null {
  if (!result) return null;
  const { href, entityType, entityId } = result as Record<string, unknown>;
  const text = (value: unknown) => (typeof value === 'string' ? value : null);
  return (
    mobileNavFromWebAppHref(text(href) ?? '') ??
    resolveChronicleMobileTarget(text(entityType), text(entityId))
  );
}
