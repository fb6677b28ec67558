import { SelectField } from '@/components/fields/SelectField';
import type { Stock } from '../state/useStock';
import { warehouseOptions } from '../warehouseChoices';

/** The one warehouse of the catalog, the groups, the balances and the count. */
export const SelectedWarehouseField = ({ stock }: { stock: Stock }) => (
  <SelectField
    caption="Склад"
    value={stock.warehouseId}
    display={stock.warehouseId ? undefined : '—'}
    query={stock.warehousesQ}
    options={warehouseOptions(stock.warehouses)}
    onSelect={stock.selectWarehouse}
  />
);
