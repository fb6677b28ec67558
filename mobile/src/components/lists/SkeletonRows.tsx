import { type DimensionValue, StyleSheet, View } from 'react-native';
import { space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';

const WIDTHS: DimensionValue[] = ['72%', '94%', '48%'];

/** Placeholder rows for content that is loading. */
export function SkeletonRows({ count = 3 }: { count?: number }) {
  const { colors } = useAppTheme();
  return (
    <View accessibilityLabel="Загрузка" aria-busy style={styles.rows}>
      {Array.from({ length: count }, (_, row) => (
        <View
          // biome-ignore lint/suspicious/noArrayIndexKey: the rows are all alike and never move.
          key={row}
          style={[
            styles.row,
            { width: WIDTHS[row % WIDTHS.length], backgroundColor: colors.border },
          ]}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  rows: { gap: space.m, paddingVertical: space.xs },
  row: { height: 14, borderRadius: 7 },
});
