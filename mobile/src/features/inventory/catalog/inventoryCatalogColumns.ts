import {
  DEFAULT_INVENTORY_CATALOG_VISIBLE_COLUMNS,
  getCatalogTablePrefs,
  type InventoryCatalogColumn,
  type InventoryCatalogPrefs,
  type InventoryCatalogTable,
} from '@/uiPreferences/inventoryCatalogPrefs';

export type CatalogMode = 'balances' | 'adjustment';

const column = (
  key: InventoryCatalogColumn,
  labelRu: string,
  modes: CatalogMode[] = ['balances', 'adjustment'],
) => ({
  key,
  labelRu,
  defaultVisible: DEFAULT_INVENTORY_CATALOG_VISIBLE_COLUMNS[key],
  modes,
});

/** The web app shows them all; the phone has room for the SKU, name, stock and barcode. */
export const INVENTORY_CATALOG_COLUMNS = [
  column('photo', 'Фото'),
  column('name', 'Наименование'),
  column('sku', 'Код'),
  column('article', 'Арт. поставщ.'),
  column('description', 'Описание'),
  column('stock', 'Остаток'),
  column('purchase', 'Закуп'),
  column('retail', 'Розница'),
  column('barcode', 'Штрихкод'),
  column('fact', 'Факт', ['adjustment']),
];

export const catalogTableKeyForMode = (mode: CatalogMode): InventoryCatalogTable =>
  mode === 'adjustment' ? 'adjustment' : 'balances';

export const columnsForMode = (mode: CatalogMode) =>
  INVENTORY_CATALOG_COLUMNS.filter(({ modes }) => modes.includes(mode));

export function isColumnVisible(
  prefs: InventoryCatalogPrefs,
  key: InventoryCatalogColumn,
  mode: CatalogMode,
) {
  const offered = columnsForMode(mode).find((one) => one.key === key);
  if (!offered) return false;
  return (
    getCatalogTablePrefs(prefs, catalogTableKeyForMode(mode)).visibleColumns[key] ??
    offered.defaultVisible
  );
}
