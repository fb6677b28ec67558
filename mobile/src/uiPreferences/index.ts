export * from './effectiveCatalog';
export * from './interfaceCatalog';
export * from './inventoryCatalogPrefs';
export * from './uiDisplayPreferences';
