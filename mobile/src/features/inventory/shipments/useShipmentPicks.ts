import { useEffect, useMemo, useState } from 'react';
import type { Product, Warehouse } from '@/api/inventory/stock';
import { useRecordForm } from '@/data/useRecordForm';
import {
  balanceMapFromStockRows,
  buildInventoryCatalogTree,
} from '../catalog/inventoryCatalogTree';
import { useBalances, useProductGroups } from '../inventoryQueries';
import { pickRowsOf } from './shipmentPicks';

const SEARCH_PAUSE_MS = 300;

function useSearch() {
  const form = useRecordForm({ empty: { text: '' } });
  const [applied, setApplied] = useState('');
  const { store } = form;
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const unsubscribe = store.subscribe(({ edits }) => {
      clearTimeout(timer);
      timer = setTimeout(() => setApplied(edits.text ?? ''), SEARCH_PAUSE_MS);
    });
    return () => {
      clearTimeout(timer);
      unsubscribe();
    };
  }, [store]);
  return { searchForm: form, search: applied };
}

/** What is in stock in one warehouse, for the user to tick. */
export function useShipmentPicks(
  warehouse: Warehouse | undefined,
  products: readonly Product[],
  picks: readonly Product[],
) {
  const warehouseId = warehouse?.id ?? '';
  const { items: groups, query: groupsQ } = useProductGroups(warehouseId);
  const { items: balanceRows, query: balancesQ } = useBalances(warehouseId);
  const [pickedGroupId, setGroupId] = useState('');
  // Deleted by a colleague, the group would leave the list empty.
  const groupId = groups.find(({ id }) => id === pickedGroupId)?.id ?? '';
  const { searchForm, search } = useSearch();

  const tree = useMemo(
    () =>
      buildInventoryCatalogTree({
        warehouses: warehouse ? [warehouse] : [],
        groups: groups.filter((group) => group.warehouseId === warehouse?.id),
        products: products.filter(({ itemType }) => !itemType || itemType === 'product'),
        balanceQtyByWhProduct: balanceMapFromStockRows(balanceRows),
        includeZero: true,
        groupIds: groupId ? [groupId] : null,
      }),
    [warehouse, groups, products, balanceRows, groupId],
  );
  const rows = useMemo(
    () => pickRowsOf(tree[0]?.groups ?? [], search, picks),
    [tree, search, picks],
  );

  return {
    groups,
    groupsQ,
    balancesQ,
    groupId,
    setGroupId,
    searchForm,
    rows,
  };
}
