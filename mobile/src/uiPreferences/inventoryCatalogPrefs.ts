export type InventoryCatalogPrefs = Record<string, unknown>;
