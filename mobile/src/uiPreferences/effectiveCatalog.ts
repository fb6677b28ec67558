import type { UsageMode } from '@/access/companySettings';
import {
  canNavigateToAppPath,
  effectiveCanReadModule,
  effectiveCanReadMoneySection,
  type ModuleAccessMap,
  type RoleInCompany,
} from '@/access/moduleAccess';
import {
  type CatalogModuleKey,
  getNavKeyForRoute,
  NAV_ITEMS,
  type NavItem,
  UI_PAGES,
  type UiPage,
  type UiPageBlock,
} from './interfaceCatalog';
import {
  catalogPrefsFallbackWarehouseId,
  normalizeInventoryCatalogPrefs,
} from './inventoryCatalogPrefs';
import { EMPTY_UI_DISPLAY_PREFERENCES, type UiDisplayPreferences } from './uiDisplayPreferences';

export type EffectiveNavItem = Pick<
  NavItem,
  'key' | 'route' | 'labelRu' | 'userConfigurable' | 'navMenuLocked'
>;
export type EffectiveBlock = Pick<UiPageBlock, 'blockId' | 'labelRu' | 'stripLabelRu'>;
export type EffectivePage = Pick<UiPage, 'pageKey' | 'titleRu'> & { blocks: EffectiveBlock[] };

/** What of the interface catalog the company's settings and the user's rights leave. */
export type EffectiveCatalog = { nav: EffectiveNavItem[]; pages: EffectivePage[] };

type CatalogViewer = {
  role: RoleInCompany | null;
  moduleAccess: ModuleAccessMap | null;
  usageMode: UsageMode;
  isOwnerOrAdmin: boolean;
  isManagerOrAbove: boolean;
  trainingModuleEnabled: boolean;
};

type Preferences = UiDisplayPreferences | null | undefined;

function hasRole(item: NavItem, { role, isOwnerOrAdmin, isManagerOrAbove }: CatalogViewer) {
  if (item.requiresOwnerOrAdmin) {
    return isOwnerOrAdmin || (item.requiresManagerOrAbove === true && role === 'manager');
  }
  return !item.requiresManagerOrAbove || isManagerOrAbove;
}

function canRead(key: CatalogModuleKey | null, { role, moduleAccess }: CatalogViewer) {
  if (!key) return true;
  return key === 'money'
    ? effectiveCanReadMoneySection(role, moduleAccess)
    : effectiveCanReadModule(role, moduleAccess, key);
}

const existsIn = (item: { hideWhenUsageMode?: readonly UsageMode[] }, usageMode: UsageMode) =>
  !item.hideWhenUsageMode?.includes(usageMode);

export function buildEffectiveCatalog(viewer: CatalogViewer): EffectiveCatalog {
  const { role, moduleAccess, usageMode } = viewer;
  const nav = NAV_ITEMS.filter(
    (item) =>
      hasRole(item, viewer) &&
      existsIn(item, usageMode) &&
      (!item.requiresTrainingModule || viewer.trainingModuleEnabled) &&
      canRead(item.moduleKey, viewer) &&
      canNavigateToAppPath(item.route, role, moduleAccess),
  ).map(({ key, route, labelRu, userConfigurable, navMenuLocked }) => ({
    key,
    route,
    labelRu,
    userConfigurable,
    ...(navMenuLocked && { navMenuLocked }),
  }));
  const pages = UI_PAGES.filter((page) =>
    page.pageKey === 'company' ? viewer.isOwnerOrAdmin : canRead(page.moduleKey, viewer),
  ).map(({ pageKey, titleRu, blocks }) => ({
    pageKey,
    titleRu,
    blocks: blocks
      .filter((block) => existsIn(block, usageMode))
      .map(({ blockId, labelRu, stripLabelRu }) => ({
        blockId,
        labelRu,
        ...(stripLabelRu && { stripLabelRu }),
      })),
  }));
  return { nav, pages: pages.filter((page) => page.blocks.length > 0) };
}

const findPage = (pages: readonly EffectivePage[], pageKey: string) =>
  pages.find((page) => page.pageKey === pageKey);

function hiddenIn(preferences: Preferences, pageKey: string): readonly string[] {
  const hidden: unknown = preferences?.hiddenBlocks[pageKey];
  return Array.isArray(hidden) ? hidden : [];
}

/** Whether a menu entry shows. */
export function isNavVisible(
  preferences: Preferences,
  key: string,
  nav: readonly EffectiveNavItem[],
): boolean {
  const item = nav.find((entry) => entry.key === key);
  if (!item || item.navMenuLocked) return false;
  return !item.userConfigurable || !preferences?.hiddenNavKeys.includes(key);
}

/** Whether a block shows on its page. Only what the catalog offers can be hidden. */
export function isBlockVisible(
  preferences: Preferences,
  pageKey: string,
  blockId: string,
  pages: readonly EffectivePage[],
): boolean {
  const offered = findPage(pages, pageKey)?.blocks.some((block) => block.blockId === blockId);
  return !offered || !hiddenIn(preferences, pageKey).includes(blockId);
}

export const isNavMenuLocked = (key: string, nav: readonly EffectiveNavItem[]): boolean =>
  nav.some((item) => item.key === key && item.navMenuLocked);

/** What the display settings list: a switch for each, off and disabled for the locked ones. */
export const listInterfaceEditorNavItems = <Item extends EffectiveNavItem>(nav: readonly Item[]) =>
  nav.filter((item) => item.userConfigurable || item.navMenuLocked);

export const navRouteToKey = getNavKeyForRoute;
export const allKnownNavKeys = () => NAV_ITEMS.map((item) => item.key);
export const allKnownBlockIds = (pageKey: string) =>
  UI_PAGES.find((page) => page.pageKey === pageKey)?.blocks.map((block) => block.blockId) ?? [];

/** Keeps what this user can hide and drops the rest. */
export function normalizeUiDisplayPreferences(
  preferences: Preferences,
  { nav, pages }: EffectiveCatalog,
): UiDisplayPreferences {
  const given = preferences ?? EMPTY_UI_DISPLAY_PREFERENCES;
  const configurable = nav.filter((item) => item.userConfigurable && !item.navMenuLocked);
  const hiddenBlocks = pages
    .map(({ pageKey, blocks }): [string, string[]] => [
      pageKey,
      hiddenIn(given, pageKey).filter((id) => blocks.some((block) => block.blockId === id)),
    ])
    .filter(([, ids]) => ids.length > 0);
  return {
    hiddenNavKeys: given.hiddenNavKeys.filter((key) =>
      configurable.some((item) => item.key === key),
    ),
    hiddenBlocks: Object.fromEntries(hiddenBlocks),
    ...(given.inventoryCatalog && {
      inventoryCatalog: normalizeInventoryCatalogPrefs(
        given.inventoryCatalog,
        catalogPrefsFallbackWarehouseId(given.inventoryCatalog),
      ),
    }),
  };
}

type PreferencesPatch = {
  [Field in keyof UiDisplayPreferences]?: UiDisplayPreferences[Field] | null;
};

/** Null shows all blocks again and resets the inventory tables, but leaves the hidden menu entries. */
export function sanitizePatchPreferences(
  patch: PreferencesPatch,
  current: UiDisplayPreferences,
  catalog: EffectiveCatalog,
): UiDisplayPreferences {
  const { hiddenNavKeys, hiddenBlocks, inventoryCatalog } = patch;
  return normalizeUiDisplayPreferences(
    {
      hiddenNavKeys: hiddenNavKeys ?? current.hiddenNavKeys,
      hiddenBlocks: hiddenBlocks === undefined ? current.hiddenBlocks : (hiddenBlocks ?? {}),
      inventoryCatalog:
        inventoryCatalog === undefined
          ? current.inventoryCatalog
          : normalizeInventoryCatalogPrefs(
              inventoryCatalog,
              catalogPrefsFallbackWarehouseId(current.inventoryCatalog),
            ),
    },
    catalog,
  );
}

/** A menu without a single entry would leave the user nowhere to go. */
export function ensureMinimumNavVisible(
  preferences: UiDisplayPreferences,
  { nav }: EffectiveCatalog,
): UiDisplayPreferences {
  const configurable = nav.filter((item) => item.userConfigurable);
  const [first] = configurable;
  if (!first || configurable.some((item) => isNavVisible(preferences, item.key, nav))) {
    return preferences;
  }
  return {
    ...preferences,
    hiddenNavKeys: preferences.hiddenNavKeys.filter((key) => key !== first.key),
  };
}

/** Pages that show all their blocks at once. */
export const MOBILE_CARD_EXCLUDED_PAGE_KEYS: readonly string[] = ['documents'];
export const isMobileCardPageExcluded = (pageKey: string) =>
  MOBILE_CARD_EXCLUDED_PAGE_KEYS.includes(pageKey);

/** Where the device keeps the card on which a page was left. */
export const mobilePageCardStorageKey = (pageKey: string) => `qor_mobile_card_v1_${pageKey}`;

export const listVisiblePageBlocks = (
  pageKey: string,
  pages: readonly EffectivePage[],
  preferences: Preferences,
): EffectiveBlock[] => {
  const hidden = hiddenIn(preferences, pageKey);
  return findPage(pages, pageKey)?.blocks.filter((block) => !hidden.includes(block.blockId)) ?? [];
};

export function resolveActiveBlockId(
  blocks: readonly EffectiveBlock[],
  candidate: string | null,
): string | null {
  const found = blocks.find((block) => block.blockId === candidate) ?? blocks[0];
  return found?.blockId ?? null;
}

export const blockStripLabel = (block: EffectiveBlock) =>
  block.stripLabelRu?.trim() || block.labelRu;

export const MOBILE_PAGE_CARD_STRIP_PRIMARY_MAX = 8;

/** The chips, and what does not fit among them. The active block always has a chip. */
export function partitionStripBlocks(
  blocks: readonly EffectiveBlock[],
  activeBlockId: string | null,
): { chips: EffectiveBlock[]; overflow: EffectiveBlock[] } {
  const chips = blocks.slice(0, MOBILE_PAGE_CARD_STRIP_PRIMARY_MAX);
  const overflow = blocks.slice(MOBILE_PAGE_CARD_STRIP_PRIMARY_MAX);
  const active = overflow.find((block) => block.blockId === activeBlockId);
  if (!active) return { chips, overflow };
  const displaced = chips.splice(-1, 1, active);
  return { chips, overflow: [...displaced, ...overflow.filter((block) => block !== active)] };
}
