import { View } from 'react-native';
import { AppText } from '@/components/display/AppText';
import { BoundedVerticalList } from '@/components/lists/BoundedVerticalList';
import { dotted } from '@/format/dotted';
import { control, space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';
import { layout } from '../inventoryStyles';
import type {
  InventoryCatalogTreeLine,
  InventoryCatalogTreeWarehouse,
} from './inventoryCatalogTree';

type Shown = Record<'sku' | 'name' | 'stock' | 'barcode', boolean>;

type Row = { key: string } & (
  | { kind: 'warehouse' | 'group'; title: string }
  | { kind: 'line'; line: InventoryCatalogTreeLine; shown: Shown }
);

const rowsOf = (tree: readonly InventoryCatalogTreeWarehouse[], shown: Shown) =>
  tree.flatMap(({ warehouseId, warehouseCode, warehouseName, groups }): Row[] => [
    { kind: 'warehouse', key: warehouseId, title: `${warehouseCode} — ${warehouseName}` },
    ...groups.flatMap(({ groupId, groupName, lines }): Row[] => [
      { kind: 'group', key: `${warehouseId}/${groupId}`, title: groupName },
      ...lines.map(
        (line): Row => ({ kind: 'line', key: `${warehouseId}:${line.productId}`, line, shown }),
      ),
    ]),
  ]);

/** Scrolls by itself, so that the product cards below stay within reach of a large catalog. */
export function CatalogTree({
  tree,
  ...shown
}: { tree: readonly InventoryCatalogTreeWarehouse[] } & Shown) {
  return (
    <BoundedVerticalList
      maxHeight={420}
      data={rowsOf(tree, shown)}
      renderItem={renderRow}
      keyExtractor={keyOf}
    />
  );
}

const keyOf = ({ key }: Row) => key;
const renderRow = ({ item }: { item: Row }) => <TreeRow row={item} />;

function TreeRow({ row }: { row: Row }) {
  const styles = stylesOf(useAppTheme().colors);
  if (row.kind !== 'line') {
    const isGroup = row.kind === 'group';
    return (
      <AppText
        kind={isGroup ? 'caption' : 'strong'}
        tone={isGroup ? 'brand600' : 'text'}
        style={styles[row.kind]}
      >
        {row.title}
      </AppText>
    );
  }
  const { line, shown } = row;
  const codes = dotted(shown.sku && line.sku, shown.barcode && line.primaryBarcode);
  return (
    <View style={[layout.row, styles.line]}>
      <View style={layout.grow}>
        {(shown.name || (!codes && !shown.stock)) && (
          <AppText kind="second" numberOfLines={2}>
            {line.name}
          </AppText>
        )}
        {codes ? (
          <AppText kind="caption" tone="textMuted">
            {codes}
          </AppText>
        ) : null}
      </View>
      {shown.stock && (
        <AppText kind="strong" style={layout.figure}>{`${line.qtyFormatted} ${line.unit}`}</AppText>
      )}
    </View>
  );
}

const stylesOf = themedStyles((colors) => ({
  warehouse: { paddingBottom: space.s },
  group: {
    paddingHorizontal: space.s,
    paddingVertical: 6,
    borderRadius: space.s,
    overflow: 'hidden',
    fontWeight: '600',
    backgroundColor: colors.accentSoft,
  },
  line: { minHeight: control.small, paddingHorizontal: space.s, paddingVertical: 6 },
}));
