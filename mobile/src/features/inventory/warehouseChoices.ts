import type { Warehouse } from '@/api/inventory/stock';

export const activeOnly = (warehouses: readonly Warehouse[]) =>
  warehouses.filter(({ isArchived }) => !isArchived);

/** Empty when no warehouse is active. */
export function pickDefaultWarehouseId(warehouses: readonly Warehouse[]): string {
  const active = activeOnly(warehouses);
  return (active.find(({ isDefault }) => isDefault) ?? active[0])?.id ?? '';
}

/** The first candidate that names a listed warehouse, else the first of the list. */
export const firstListedId = (warehouses: readonly Warehouse[], ...candidates: string[]) =>
  candidates.find((id) => warehouses.some((one) => one.id === id)) ?? warehouses[0]?.id ?? '';

export const warehouseOptions = (warehouses: readonly Warehouse[]) =>
  warehouses.map(({ id, code, name }) => ({ id, label: `${code} — ${name}` }));
