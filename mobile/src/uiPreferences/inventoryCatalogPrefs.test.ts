import {
  DEFAULT_INVENTORY_CATALOG_VISIBLE_COLUMNS as COLUMNS,
  catalogPrefsFallbackWarehouseId,
  defaultInventoryCatalogPrefs,
  normalizeInventoryCatalogPrefs,
  patchCatalogTablePrefs,
} from './inventoryCatalogPrefs';

test.each([[null], [5], ['x'], [{}]])('from %p come the defaults', (raw) => {
  expect(normalizeInventoryCatalogPrefs(raw, 'w0')).toEqual({
    version: 3,
    includeZeroBalances: false,
    tables: {
      balances: { warehouseId: 'w0', groupIds: [], visibleColumns: COLUMNS, showServices: true },
      adjustment: { warehouseId: 'w0', groupIds: [], visibleColumns: COLUMNS, showServices: true },
    },
    ui: { filtersCollapsedByTable: { balances: true, adjustment: true } },
    expandedWarehouseIds: [],
    expandedGroupIds: [],
  });
});

test('a flat record of one table fills both', () => {
  const { tables } = normalizeInventoryCatalogPrefs({
    warehouseId: ' w1 ',
    groupIds: [' g1 ', '  ', 5],
    visibleColumns: { photo: true, name: 'no', extra: true },
    showServices: false,
  });
  expect(tables.balances).toEqual({
    warehouseId: 'w1',
    groupIds: [' g1 '],
    visibleColumns: { ...COLUMNS, photo: true },
    showServices: false,
  });
  expect(tables.adjustment).toEqual(tables.balances);
});

test('each table keeps its own settings, whatever the version', () => {
  const prefs = normalizeInventoryCatalogPrefs(
    {
      version: 1,
      includeZeroBalances: 1,
      warehouseId: 'flat',
      showServices: null,
      tables: { balances: { warehouseId: '  ', groupIds: [], showServices: false } },
      ui: { filtersCollapsedByTable: { balances: false, adjustment: 'no' } },
      expandedGroupIds: ['', 5, 'g'],
    },
    'w0',
  );
  expect(prefs).toMatchObject({
    version: 3,
    includeZeroBalances: false,
    tables: {
      balances: { warehouseId: 'flat', showServices: false },
      adjustment: { warehouseId: 'flat', showServices: true },
    },
    ui: { filtersCollapsedByTable: { balances: false, adjustment: true } },
    expandedGroupIds: ['', 'g'],
  });
});

test('the warehouse to fall back on is the first that is named', () => {
  const raw = { tables: { balances: { warehouseId: ' ' }, adjustment: { warehouseId: 'w3' } } };
  expect(catalogPrefsFallbackWarehouseId(raw)).toBe('w3');
  expect(catalogPrefsFallbackWarehouseId({ ...raw, warehouseId: ' w2 ' })).toBe('w2');
  expect(catalogPrefsFallbackWarehouseId(null)).toBeNull();
});

test('a change touches one table, and null clears only the warehouse', () => {
  const prefs = defaultInventoryCatalogPrefs('w1');
  const changed = patchCatalogTablePrefs(prefs, 'balances', {
    warehouseId: null,
    groupIds: ['g'],
    visibleColumns: null,
  });
  expect(changed.tables.balances).toEqual({
    ...prefs.tables.balances,
    warehouseId: null,
    groupIds: ['g'],
  });
  expect(changed.tables.adjustment).toBe(prefs.tables.adjustment);
});
