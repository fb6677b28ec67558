import PackageSearch from 'lucide-react-native/icons/package-search';
import type { ReactNode } from 'react';
import type { ProductGroup } from '@/api/inventory/stock';
import { ChipRow } from '@/components/controls/Chips';
import { SwitchRow } from '@/components/controls/SwitchRow';
import { AppText } from '@/components/display/AppText';
import { Labelled } from '@/components/fields/Labelled';
import { namedOptions } from '@/components/fields/namedOptions';
import { CardPart } from '@/components/layout/CardPart';
import { ListState, type LoadableQuery } from '@/components/lists/ListState';
import {
  getCatalogTablePrefs,
  INVENTORY_CATALOG_UNGROUPED_ID,
} from '@/uiPreferences/inventoryCatalogPrefs';
import { CatalogTree } from './CatalogTree';
import {
  type CatalogMode,
  catalogTableKeyForMode,
  columnsForMode,
  isColumnVisible,
} from './inventoryCatalogColumns';
import {
  INVENTORY_UNGROUPED_LABEL,
  type InventoryCatalogTreeWarehouse,
  listedGroupIds,
} from './inventoryCatalogTree';
import type { InventoryCatalog } from './useInventoryCatalogPrefs';

type WorkspaceProps = {
  mode: CatalogMode;
  catalog: InventoryCatalog;
  /** Of the chosen warehouse. */
  groups: readonly ProductGroup[];
  tree: readonly InventoryCatalogTreeWarehouse[];
  /** The lists that the tree is built from. */
  query: LoadableQuery;
  warehouseField: ReactNode;
};

const ALL_GROUPS = '';

/** The catalog's settings, which the web app shares, above the stock tree that they shape. */
export function InventoryCatalogWorkspaceMobile({
  mode,
  catalog,
  groups,
  tree,
  query,
  warehouseField,
}: WorkspaceProps) {
  const { prefs } = catalog;
  const table = catalogTableKeyForMode(mode);
  const { groupIds, showServices } = getCatalogTablePrefs(prefs, table);
  const chosenIds = listedGroupIds(groupIds, groups);
  const groupChips = [
    { id: ALL_GROUPS, label: 'Все группы' },
    ...namedOptions(groups),
    { id: INVENTORY_CATALOG_UNGROUPED_ID, label: INVENTORY_UNGROUPED_LABEL },
  ];
  const columns = columnsForMode(mode).map(({ key, labelRu }) => ({ id: key, label: labelRu }));
  const visible = columns.map(({ id }) => id).filter((id) => isColumnVisible(prefs, id, mode));
  return (
    <>
      <AppText kind="caption" tone="textMuted">
        Каталог (настройки как на вебе)
      </AppText>
      {warehouseField}
      <ChipRow
        options={groupChips}
        value={chosenIds.length > 0 ? chosenIds : groupChips.map(({ id }) => id)}
        onChange={(id) =>
          id === ALL_GROUPS ? catalog.setAllGroups(table) : catalog.toggleGroupId(table, id)
        }
      />
      <SwitchRow
        title="Показывать нулевые остатки"
        value={prefs.includeZeroBalances}
        onChange={catalog.setIncludeZeroBalances}
      />
      <SwitchRow
        title="Показывать услуги"
        value={showServices}
        onChange={(value) => catalog.setShowServices(table, value)}
      />
      <Labelled label="Колонки">
        <ChipRow
          scroll
          options={columns}
          value={visible}
          onChange={(id) => catalog.setVisibleColumn(table, id, !visible.includes(id))}
        />
      </Labelled>
      <CardPart>
        <ListState
          query={query}
          isEmpty={tree.length === 0}
          emptyText="Нет позиций по текущим фильтрам."
          emptyIcon={PackageSearch}
        >
          <CatalogTree
            tree={tree}
            sku={visible.includes('sku')}
            name={visible.includes('name')}
            stock={visible.includes('stock')}
            barcode={visible.includes('barcode')}
          />
        </ListState>
      </CardPart>
    </>
  );
}
