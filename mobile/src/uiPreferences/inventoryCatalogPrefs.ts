/** Stands for the products without a group. */
export const INVENTORY_CATALOG_UNGROUPED_ID = '__ungrouped__';

export const DEFAULT_INVENTORY_CATALOG_VISIBLE_COLUMNS = {
  photo: false,
  name: true,
  sku: true,
  article: true,
  description: false,
  stock: true,
  purchase: true,
  retail: true,
  barcode: true,
  fact: true,
};

export type InventoryCatalogColumn = keyof typeof DEFAULT_INVENTORY_CATALOG_VISIBLE_COLUMNS;
export type InventoryCatalogVisibleColumns = Record<InventoryCatalogColumn, boolean>;

/** The table of stock balances, and the one in which counted quantities are entered. */
export type InventoryCatalogTable = 'balances' | 'adjustment';

export type InventoryCatalogTablePrefs = {
  warehouseId: string | null;
  /** Empty means all groups. */
  groupIds: string[];
  visibleColumns: InventoryCatalogVisibleColumns;
  showServices: boolean;
};

export type InventoryCatalogPrefs = {
  version: 3;
  includeZeroBalances: boolean;
  tables: Record<InventoryCatalogTable, InventoryCatalogTablePrefs>;
  ui: { filtersCollapsedByTable: Record<InventoryCatalogTable, boolean> };
  expandedWarehouseIds: string[];
  expandedGroupIds: string[];
};

export const defaultInventoryCatalogTablePrefs = (
  warehouseId: string | null = null,
): InventoryCatalogTablePrefs => ({
  warehouseId,
  groupIds: [],
  visibleColumns: { ...DEFAULT_INVENTORY_CATALOG_VISIBLE_COLUMNS },
  showServices: true,
});

export const defaultInventoryCatalogPrefs = (warehouseId: string | null = null) =>
  normalizeInventoryCatalogPrefs({}, warehouseId);

type Raw = Record<string, unknown>;

/** Whatever is no record has no fields. */
const record = (value: unknown): Raw => (value && typeof value === 'object' ? (value as Raw) : {});
const isText = (value: unknown): value is string => typeof value === 'string';
const texts = (value: unknown) => (Array.isArray(value) ? value.filter(isText) : []);
const firstId = (...values: unknown[]) =>
  values
    .filter(isText)
    .map((id) => id.trim())
    .find(Boolean) ?? null;

export function catalogPrefsFallbackWarehouseId(raw: unknown): string | null {
  const tables = record(record(raw).tables);
  return firstId(
    record(tables.balances).warehouseId,
    record(raw).warehouseId,
    record(tables.adjustment).warehouseId,
  );
}

function readColumns(value: unknown): InventoryCatalogVisibleColumns {
  const given = record(value);
  const columns = { ...DEFAULT_INVENTORY_CATALOG_VISIBLE_COLUMNS };
  for (const column of Object.keys(columns) as InventoryCatalogColumn[]) {
    const shown = given[column];
    if (typeof shown === 'boolean') columns[column] = shown;
  }
  return columns;
}

/** Records once held the fields of a single table, flat; both tables fall back on those. */
const readTable = (table: Raw, flat: Raw, fallback: string | null): InventoryCatalogTablePrefs => ({
  warehouseId: firstId(table.warehouseId, flat.warehouseId) ?? fallback,
  groupIds: texts(Array.isArray(table.groupIds) ? table.groupIds : flat.groupIds).filter((id) =>
    id.trim(),
  ),
  visibleColumns: readColumns(table.visibleColumns ?? flat.visibleColumns),
  showServices:
    typeof table.showServices === 'boolean' ? table.showServices : flat.showServices !== false,
});

/** A valid record from whatever was stored or received. */
export function normalizeInventoryCatalogPrefs(
  raw: unknown,
  fallbackWarehouseId: string | null = null,
): InventoryCatalogPrefs {
  const given = record(raw);
  const tables = record(given.tables);
  const collapsed = record(record(given.ui).filtersCollapsedByTable);
  return {
    version: 3,
    includeZeroBalances: given.includeZeroBalances === true,
    tables: {
      balances: readTable(record(tables.balances), given, fallbackWarehouseId),
      adjustment: readTable(record(tables.adjustment), given, fallbackWarehouseId),
    },
    ui: {
      filtersCollapsedByTable: {
        balances: collapsed.balances !== false,
        adjustment: collapsed.adjustment !== false,
      },
    },
    expandedWarehouseIds: texts(given.expandedWarehouseIds),
    expandedGroupIds: texts(given.expandedGroupIds),
  };
}

export const getCatalogTablePrefs = (
  prefs: InventoryCatalogPrefs,
  table: InventoryCatalogTable,
): InventoryCatalogTablePrefs => prefs.tables?.[table] ?? defaultInventoryCatalogTablePrefs();

type TablePatch = {
  [Field in keyof InventoryCatalogTablePrefs]?: InventoryCatalogTablePrefs[Field] | null;
};

/** A warehouse of null clears it; null elsewhere changes nothing. */
export function patchCatalogTablePrefs(
  prefs: InventoryCatalogPrefs,
  table: InventoryCatalogTable,
  patch: TablePatch,
): InventoryCatalogPrefs {
  const current = getCatalogTablePrefs(prefs, table);
  const changed: InventoryCatalogTablePrefs = {
    warehouseId: patch.warehouseId === undefined ? current.warehouseId : patch.warehouseId,
    groupIds: patch.groupIds ?? current.groupIds,
    visibleColumns: patch.visibleColumns ?? current.visibleColumns,
    showServices: patch.showServices ?? current.showServices,
  };
  return { ...prefs, tables: { ...prefs.tables, [table]: changed } };
}
