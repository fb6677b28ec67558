import { useMemo, useState } from 'react';
import { leaveForm } from '@/data/leaveForm';
import { useFormSelector, useRecordForm } from '@/data/useRecordForm';
import { useAuthProfile } from '@/session/useAuthProfile';
import { getCatalogTablePrefs } from '@/uiPreferences/inventoryCatalogPrefs';
import { useInventoryCatalogPrefs } from '../catalog/useInventoryCatalogPrefs';
import { useBalances, useProductGroups, useProducts, useWarehouses } from '../inventoryQueries';
import { NO_ROW_TEXTS } from '../RowTextField';
import { activeOnly, firstListedId } from '../warehouseChoices';
import { countedWarehouseId } from './stockSeen';

export type Stock = ReturnType<typeof useStock>;

/** The selected warehouse, and the server data that all sections of the screen read. */
export function useStock(linkedWarehouseId: string) {
  const { items: warehouses, query: warehousesQ } = useWarehouses();
  const { items: products, query: productsQ } = useProducts();
  const activeWarehouses = useMemo(() => activeOnly(warehouses), [warehouses]);
  const catalog = useInventoryCatalogPrefs(activeWarehouses);

  // The catalog has a warehouse as long as one is active. Only without it do the other choices count.
  const [pickedId, setPickedId] = useState('');
  const catalogWarehouseId = getCatalogTablePrefs(catalog.prefs, 'balances').warehouseId ?? '';
  // What is being counted stays with its warehouse when a colleague makes another one the default.
  const { profile } = useAuthProfile();
  const counter = { companyId: profile?.currentCompanyId, userId: profile?.user?.id };
  const [leftId] = useState(() => countedWarehouseId(counter));
  const [shownId, setShownId] = useState(leftId);
  // Named by the warehouse: however it changes, one warehouse's count is never booked into another.
  const countRecord = ['balance', shownId, 'count'] as const;
  const facts = useRecordForm({
    record: countRecord,
    empty: NO_ROW_TEXTS,
    isContinued: true,
  });
  const isCounting = useFormSelector(facts, (texts) => Object.keys(texts).length > 0);
  // Archived or deleted during a count, it stays as well: the user would count on, for the next one.
  const isStaying =
    (isCounting && shownId) ||
    (leftId && shownId === leftId && warehousesQ.data === undefined) ||
    activeWarehouses.some(({ id }) => id === shownId);
  const warehouseId = isStaying
    ? shownId
    : catalogWarehouseId || firstListedId(warehouses, pickedId, linkedWarehouseId);
  if (warehouseId !== shownId) setShownId(warehouseId);
  const { items: groups, query: groupsQ } = useProductGroups(warehouseId);
  const { items: balanceRows, query: balancesQ } = useBalances(warehouseId);

  return {
    warehouses,
    activeWarehouses,
    warehousesQ,
    products,
    productsQ,
    groups,
    groupsQ,
    balanceRows,
    balancesQ,
    catalog,
    warehouseId,
    counter,
    countRecord,
    facts,
    isCounting,
    selectWarehouse: (id: string) => {
      const select = () => {
        setPickedId(id);
        setShownId(id);
        catalog.setWarehouseId('balances', id);
      };
      // The count may be out of sight, below the catalog or the balances.
      if (id === warehouseId) select();
      else leaveForm(facts, select);
    },
  };
}
