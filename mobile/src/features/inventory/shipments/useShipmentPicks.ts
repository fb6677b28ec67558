import { useEffect, useMemo, useState } from 'react';
import type { Product, Warehouse } from '@/api/inventory/stock';
import { type Form, useRecordForm } from '@/data/useRecordForm';
import {
  balanceMapFromStockRows,
  buildInventoryCatalogTree,
} from '../catalog/inventoryCatalogTree';
import { useBalances, useProductGroups } from '../inventoryQueries';
import type { RowTexts } from '../RowTextField';
import { pickRowsOf, priceName, quantityName } from './shipmentPicks';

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

export type Picks = readonly Product[];

/** What is in stock in one warehouse, and what the user has ticked of it. */
export function useShipmentPicks(
  warehouse: Warehouse | undefined,
  products: readonly Product[],
  setPicks: (change: (picks: Picks) => Picks) => void,
  texts: Form<RowTexts>,
) {
  const warehouseId = warehouse?.id ?? '';
  const { items: groups, query: groupsQ } = useProductGroups(warehouseId);
  const { items: balanceRows, query: balancesQ } = useBalances(warehouseId);
  const [groupId, setGroupId] = useState('');
  const { searchForm, search } = useSearch();

  const tree = useMemo(
    () =>
      buildInventoryCatalogTree({
        warehouses: warehouse ? [warehouse] : [],
        groups: groups.filter((group) => group.warehouseId === warehouse?.id),
        products: products.filter(({ itemType }) => !itemType || itemType === 'product'),
        balanceQtyByWhProduct: balanceMapFromStockRows(balanceRows),
        includeZero: false,
        groupIds: groupId ? [groupId] : null,
      }),
    [warehouse, groups, products, balanceRows, groupId],
  );
  const rows = useMemo(() => pickRowsOf(tree[0]?.groups ?? [], search), [tree, search]);

  const toggle = (productId: string) => {
    const product = products.find(({ id }) => id === productId);
    if (!product) return;
    const quantity = quantityName(productId);
    const price = priceName(productId);
    texts.set({ [quantity]: '1', [price]: String(product.retailPrice ?? '') });
    setPicks((all) =>
      all.some(({ id }) => id === productId)
        ? all.filter(({ id }) => id !== productId)
        : [...all, product],
    );
  };

  return {
    groups,
    groupsQ,
    balancesQ,
    groupId,
    setGroupId,
    searchForm,
    rows,
    toggle,
  };
}
