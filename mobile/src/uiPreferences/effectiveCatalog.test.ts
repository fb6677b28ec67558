import type { UsageMode } from '@/access/companySettings';
import type { ModuleAccessMap, RoleInCompany } from '@/access/moduleAccess';
import { moduleRoutes } from '@/navigation/moduleRoutes';
import {
  buildEffectiveCatalog,
  ensureMinimumNavVisible,
  getNavKeyForRoute,
  isBlockVisible,
  isNavVisible,
  listVisiblePageBlocks,
  NAV_ITEMS,
  normalizeUiDisplayPreferences,
  partitionStripBlocks,
  sanitizePatchPreferences,
  UI_PAGES,
} from '.';

type Options = { usageMode?: UsageMode; training?: boolean; access?: ModuleAccessMap };

const catalogFor = (role: RoleInCompany | null, options: Options = {}) =>
  buildEffectiveCatalog({
    role,
    moduleAccess: options.access ?? null,
    usageMode: options.usageMode ?? 'full',
    isOwnerOrAdmin: role === 'owner' || role === 'admin',
    isManagerOrAbove: role === 'owner' || role === 'admin' || role === 'manager',
    trainingModuleEnabled: options.training ?? true,
  });

const navKeys = (...args: Parameters<typeof catalogFor>) =>
  catalogFor(...args).nav.map((item) => item.key);
const blocksOf = (pageKey: string, ...args: Parameters<typeof catalogFor>) =>
  catalogFor(...args)
    .pages.find((page) => page.pageKey === pageKey)
    ?.blocks.map((block) => block.blockId);

test('the catalog is whole', () => {
  const keys = NAV_ITEMS.map((item) => item.key);
  expect(moduleRoutes.filter((route) => !keys.includes(route.key))).toEqual([]);
  for (const page of UI_PAGES) {
    const ids = page.blocks.map((block) => block.blockId);
    expect(new Set(ids).size).toBe(ids.length);
  }
  const storageKeys = UI_PAGES.flatMap((page) => page.blocks.map((b) => b.storageKeyLegacy));
  expect(storageKeys).toEqual(
    expect.arrayContaining([
      'money-balances-ops',
      'company-152fz',
      'docs-hub-menu',
      'company-telegram-messenger',
    ]),
  );
});

test.each([
  ['/app/tasks?highlightTaskId=1', 'tasks'],
  ['/app/notifications-settings', 'notificationSettings'],
  ['/app/crm/inbox', null],
  ['/app/tasks/', null],
  ['?x', null],
])('the path %s stands for the menu entry %p', (route, key) => {
  expect(getNavKeyForRoute(route)).toBe(key);
});

test.each<[string, RoleInCompany | null, Options, string[], string[]]>([
  ['an owner', 'owner', {}, ['dashboard', 'company', 'training', 'reports', 'loginHistory'], []],
  ['a manager', 'manager', {}, ['dashboard', 'money'], ['company', 'loginHistory', 'storage']],
  ['an employee', 'employee', {}, ['tasks', 'advisor'], ['dashboard', 'money', 'company']],
  ['money only', 'owner', { usageMode: 'money_only' }, ['money'], ['tasks', 'projects', 'people']],
  ['people only', 'owner', { usageMode: 'people_focus' }, ['tasks'], ['money']],
  ['no training', 'owner', { training: false }, ['tasks'], ['training']],
  [
    'a right to deals',
    'manager',
    { access: { deals: { read: true, write: false } } },
    ['money', 'deals', 'profile'],
    ['tasks', 'dashboard'],
  ],
])('the menu of %s', (_who, role, options, present, absent) => {
  const keys = navKeys(role, options);
  expect(present.filter((key) => !keys.includes(key))).toEqual([]);
  expect(absent.filter((key) => keys.includes(key))).toEqual([]);
});

test('without a role only one’s own pages are left', () => {
  expect(navKeys(null)).toEqual(['profile', 'notificationSettings', 'interfaceDisplay']);
  expect(catalogFor(null).pages.map((page) => page.pageKey)).toEqual(['profile']);
});

test('pages follow rights and usage mode, not roles', () => {
  expect(blocksOf('dashboard', 'employee')).toHaveLength(7);
  expect(blocksOf('company', 'manager')).toBeUndefined();
  expect(blocksOf('training', 'owner', { training: false })).toHaveLength(2);
  expect(blocksOf('dashboard', 'owner', { usageMode: 'money_only' })).toEqual([
    'summary',
    'plan_fact',
    'money',
  ]);
  expect(blocksOf('dashboard', 'owner', { usageMode: 'people_focus' })).toEqual([
    'summary',
    'plan_fact',
    'people_tasks',
    'executive',
    'crm',
  ]);
});

test.each([
  ['tasks', true],
  ['deals', false],
  ['profile', true],
  ['reports', false],
  ['nonsense', false],
])('the menu entry %s shows: %p', (key, visible) => {
  const hidden = { hiddenNavKeys: ['deals', 'profile'], hiddenBlocks: {} };
  expect(isNavVisible(hidden, key, catalogFor('owner').nav)).toBe(visible);
});

test('only what a page offers can be hidden on it', () => {
  const { pages } = catalogFor('owner', { usageMode: 'money_only' });
  const hidden = { hiddenNavKeys: [], hiddenBlocks: { dashboard: ['summary', 'chart'] } };
  const shows = (pageKey: string, blockId: string) =>
    isBlockVisible(hidden, pageKey, blockId, pages);
  expect(shows('dashboard', 'summary')).toBe(false);
  expect(shows('dashboard', 'chart')).toBe(true);
  expect(shows('nowhere', 'summary')).toBe(true);
  expect(listVisiblePageBlocks('dashboard', pages, hidden).map((b) => b.blockId)).toEqual([
    'plan_fact',
    'money',
  ]);
});

test('preferences are cleaned against what the user has', () => {
  const catalog = catalogFor('manager');
  const current = {
    hiddenNavKeys: ['tasks', 'reports', 'profile', 'company', 'tasks'],
    hiddenBlocks: { money: ['items', 'gone'], tasks: ['gone'], company: ['legal'] },
  };
  const clean = { hiddenNavKeys: ['tasks', 'tasks'], hiddenBlocks: { money: ['items'] } };
  expect(normalizeUiDisplayPreferences(current, catalog)).toEqual(clean);
  expect(normalizeUiDisplayPreferences(null, catalog)).toEqual({
    hiddenNavKeys: [],
    hiddenBlocks: {},
  });
  expect(
    sanitizePatchPreferences({ hiddenBlocks: null, hiddenNavKeys: null }, current, catalog),
  ).toEqual({ ...clean, hiddenBlocks: {} });
});

test('a reset of the inventory tables stays on the warehouse', () => {
  const catalog = catalogFor('owner');
  const current = sanitizePatchPreferences(
    { inventoryCatalog: null },
    // The flat form that older versions stored.
    { hiddenNavKeys: [], hiddenBlocks: {}, inventoryCatalog: { warehouseId: ' w1 ' } as never },
    catalog,
  );
  expect(current.inventoryCatalog?.tables.adjustment.warehouseId).toBe('w1');
});

test.each<[RoleInCompany, string]>([
  ['owner', 'dashboard'],
  ['employee', 'advisor'],
])('the menu of an %s never ends up empty', (role, first) => {
  const catalog = catalogFor(role);
  const all = { hiddenNavKeys: NAV_ITEMS.map((item) => item.key), hiddenBlocks: {} };
  const { hiddenNavKeys } = ensureMinimumNavVisible(all, catalog);
  expect(all.hiddenNavKeys.filter((key) => !hiddenNavKeys.includes(key))).toEqual([first]);
  expect(ensureMinimumNavVisible({ ...all, hiddenNavKeys }, catalog).hiddenNavKeys).toBe(
    hiddenNavKeys,
  );
});

test.each([
  [8, '3', '12345678', ''],
  [10, '3', '12345678', '9a'],
  [10, 'a', '1234567a', '89'],
  [10, null, '12345678', '9a'],
])('of %d blocks with %p active the chips are %s and %s waits', (count, active, chips, rest) => {
  const blocks = [...'123456789a'].slice(0, count).map((id) => ({ blockId: id, labelRu: id }));
  const parts = partitionStripBlocks(blocks, active);
  expect(parts.chips.map((block) => block.blockId).join('')).toBe(chips);
  expect(parts.overflow.map((block) => block.blockId).join('')).toBe(rest);
});
