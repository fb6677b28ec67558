import { NAV_ITEMS } from './interfaceCatalog';
import type { InventoryCatalogPrefs } from './inventoryCatalogPrefs';

/** What a user chose to hide, kept on the server with the user. */
export type UiDisplayPreferences = {
  hiddenNavKeys: string[];
  /** Block ids by page key. */
  hiddenBlocks: Record<string, string[]>;
  inventoryCatalog?: InventoryCatalogPrefs;
};

export const EMPTY_UI_DISPLAY_PREFERENCES: UiDisplayPreferences = {
  hiddenNavKeys: [],
  hiddenBlocks: {},
};

/** The modules that are in no menu; links reach them. */
export const NAV_MENU_LOCKED_KEYS = NAV_ITEMS.filter((item) => item.navMenuLocked).map(
  (item) => item.key,
);
