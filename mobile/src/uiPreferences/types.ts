import type { InventoryCatalogPrefs } from './inventoryCatalogPrefs';

/** What a user chose to hide, kept on the server with the user. */
export type UiDisplayPreferences = {
  hiddenNavKeys: string[];
  hiddenBlocks: Record<string, string[]>;
  inventoryCatalog?: InventoryCatalogPrefs;
};
