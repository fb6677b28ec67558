import { useEffect, useMemo, useRef, useState } from 'react';
import type { Warehouse } from '@/api/inventory/stock';
import { fetchUiDisplayPreferences } from '@/api/uiPreferencesApi';
import { layOver } from '@/data/layOver';
import { deviceGetJson, deviceKnownJson, deviceSet } from '@/platform/deviceStorage';
import { useAuthProfile } from '@/session/useAuthProfile';
import {
  getCatalogTablePrefs,
  type InventoryCatalogColumn,
  type InventoryCatalogPrefs,
  type InventoryCatalogTable,
  type InventoryCatalogTablePrefs,
  normalizeInventoryCatalogPrefs,
  patchCatalogTablePrefs,
} from '@/uiPreferences/inventoryCatalogPrefs';
import { readPreferences, useUiVisibility } from '@/uiVisibility/useUiVisibility';
import { pickDefaultWarehouseId } from '../warehouseChoices';
import { createPrefsSaver } from './createPrefsSaver';

const DEVICE_KEY = 'inventory-catalog-prefs-v1';

function withValidTableWarehouses(source: unknown, warehouses: readonly Warehouse[]) {
  const fallback = pickDefaultWarehouseId(warehouses) || null;
  let prefs = normalizeInventoryCatalogPrefs(source, fallback);
  for (const table of ['balances', 'adjustment'] as const) {
    const { warehouseId } = prefs.tables[table];
    if (warehouses.some(({ id }) => id === warehouseId)) continue;
    prefs = patchCatalogTablePrefs(prefs, table, { warehouseId: fallback });
  }
  return prefs;
}

const readLocalPrefs = async (key: string) =>
  (await deviceGetJson(key)) ?? deviceGetJson(DEVICE_KEY);

function useDeviceCopy(key: string) {
  const [copy, setCopy] = useState(() => deviceKnownJson(key));
  useEffect(() => {
    let isCurrent = true;
    void readLocalPrefs(key).then((read) => isCurrent && setCopy(read));
    return () => {
      isCurrent = false;
    };
  }, [key]);
  return copy;
}

export type InventoryCatalog = ReturnType<typeof useInventoryCatalogPrefs>;

/** The user's view of the catalog: an unsaved change, else the server's copy, else the device's. */
export function useInventoryCatalogPrefs(activeWarehouses: readonly Warehouse[]) {
  const { profile } = useAuthProfile();
  const { preferences, patchPreferences, isPatching } = useUiVisibility();
  const companyId = profile?.currentCompanyId;
  const userId = profile?.user?.id;
  const deviceKey = companyId && userId ? `${DEVICE_KEY}:${companyId}:${userId}` : DEVICE_KEY;
  const deviceCopy = useDeviceCopy(deviceKey);

  // Held until the profile has caught up, so that the response to an earlier save can't undo it.
  const [unsaved, setUnsaved] = useState<InventoryCatalogPrefs | null>(null);
  const latest = useRef<InventoryCatalogPrefs | null>(null);
  const sent = useRef<InventoryCatalogPrefs | null>(null);
  const [saver] = useState(createPrefsSaver);
  useEffect(() => saver.flush, [saver]);

  const source = unsaved ?? preferences.inventoryCatalog ?? deviceCopy;
  const prefs = useMemo(
    () => withValidTableWarehouses(source, activeWarehouses),
    [source, activeWarehouses],
  );

  const commitPrefs = (changed: InventoryCatalogPrefs) => {
    // While the warehouses are missing, the check would erase the stored choice.
    const next =
      activeWarehouses.length > 0 ? withValidTableWarehouses(changed, activeWarehouses) : changed;
    latest.current = next;
    setUnsaved(next);
    void deviceSet(deviceKey, JSON.stringify(next));
    saver.schedule(async () => {
      // The server replaces all of it, and the web app may have changed another part since.
      const stored = readPreferences(await fetchUiDisplayPreferences()).inventoryCatalog;
      const before = sent.current ?? normalizeInventoryCatalogPrefs(preferences.inventoryCatalog);
      const inventoryCatalog = stored
        ? layOver(normalizeInventoryCatalogPrefs(stored), before, next)
        : next;
      await patchPreferences({ inventoryCatalog });
      sent.current = next;
      if (latest.current !== next) return;
      sent.current = null;
      latest.current = null;
      setUnsaved(null);
    });
  };
  const current = () => latest.current ?? normalizeInventoryCatalogPrefs(source);
  const changeTable = (
    table: InventoryCatalogTable,
    change: (now: InventoryCatalogTablePrefs) => Partial<InventoryCatalogTablePrefs>,
  ) => {
    const now = current();
    commitPrefs(patchCatalogTablePrefs(now, table, change(getCatalogTablePrefs(now, table))));
  };

  return {
    prefs,
    isPatching,
    commitPrefs,
    setWarehouseId: (table: InventoryCatalogTable, warehouseId: string | null) =>
      changeTable(table, () => ({ warehouseId })),
    toggleGroupId: (table: InventoryCatalogTable, id: string) =>
      changeTable(table, ({ groupIds }) => ({
        groupIds: groupIds.includes(id)
          ? groupIds.filter((other) => other !== id)
          : [...groupIds, id],
      })),
    setAllGroups: (table: InventoryCatalogTable) => changeTable(table, () => ({ groupIds: [] })),
    setVisibleColumn: (
      table: InventoryCatalogTable,
      column: InventoryCatalogColumn,
      isVisible: boolean,
    ) =>
      changeTable(table, ({ visibleColumns }) => ({
        visibleColumns: { ...visibleColumns, [column]: isVisible },
      })),
    setIncludeZeroBalances: (includeZeroBalances: boolean) =>
      commitPrefs({ ...current(), includeZeroBalances }),
    setShowServices: (table: InventoryCatalogTable, showServices: boolean) =>
      changeTable(table, () => ({ showServices })),
  };
}
