import { Text, View } from 'react-native';
import { radius, space, type } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';
import { useFigureSize } from './useFigureSize';

export type Metric = { label: string; value: string; tone?: 'good' | 'bad' };

/** Figures with their names, two in a row. */
export function MetricGrid({ items }: { items: Metric[] }) {
  const styles = stylesOf(useAppTheme().colors);
  const { fontSize, onLayout } = useFigureSize(
    items.map(({ value }) => value),
    20,
  );
  return (
    <View style={styles.grid} onLayout={onLayout}>
      {items.map(({ label, value, tone }) => (
        <View key={label} accessible style={styles.tile}>
          <Text
            numberOfLines={1}
            // A truncated number would be misread, so the font shrinks instead.
            adjustsFontSizeToFit
            minimumFontScale={0.6}
            style={[styles.value, { fontSize }, tone && styles[tone]]}
          >
            {value}
          </Text>
          <Text numberOfLines={2} style={styles.label}>
            {label}
          </Text>
        </View>
      ))}
    </View>
  );
}

const stylesOf = themedStyles((colors) => ({
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: space.s },
  tile: {
    flexGrow: 1,
    flexBasis: '45%',
    padding: space.m,
    borderRadius: radius.field,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surface,
  },
  value: { ...type.pageTitle, fontVariant: ['tabular-nums'], color: colors.text },
  good: { color: '#3d9a5f' },
  bad: { color: colors.dangerText },
  label: { ...type.caption, color: colors.textMuted },
}));
