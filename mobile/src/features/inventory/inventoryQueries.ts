import { queryOptions } from '@tanstack/react-query';
import { listShipmentsByDeal } from '@/api/inventory/shipments';
import {
  listBalances,
  listProductGroups,
  listProducts,
  listWarehouses,
} from '@/api/inventory/stock';
import { useList } from '@/data/useList';
import { inventoryKeys } from './inventoryKeys';

/** Archived warehouses included: each reader drops them where it offers a choice. */
export const useWarehouses = (enabled = true) =>
  useList(
    {
      queryKey: inventoryKeys.warehouses,
      queryFn: () => listWarehouses({ includeArchived: true }),
    },
    enabled,
  );

export const useProducts = (enabled = true) =>
  useList({ queryKey: inventoryKeys.products, queryFn: listProducts }, enabled);

export const useProductGroups = (warehouseId: string) =>
  useList(
    {
      queryKey: inventoryKeys.groupsOf(warehouseId),
      queryFn: () => listProductGroups(warehouseId),
    },
    warehouseId !== '',
  );

export const useBalances = (warehouseId: string) =>
  useList(
    { queryKey: inventoryKeys.balancesOf(warehouseId), queryFn: () => listBalances(warehouseId) },
    warehouseId !== '',
  );

/** The deal wizard reads its sum from the same list. */
export const dealShipmentsQuery = (dealId: string) =>
  queryOptions({
    queryKey: ['inventory', 'shipments', 'deal', dealId],
    queryFn: () => listShipmentsByDeal(dealId),
  });
