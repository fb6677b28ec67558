import { StyleSheet, View } from 'react-native';
import { useAppTheme } from '@/theme/ThemeProvider';
import { paidPercent } from './projectFigures';

/** How much of a project's sum has been paid. It fills the width that it is given. */
export function PaidBar({ paid, total }: { paid: number; total: number }) {
  const { colors } = useAppTheme();
  const percent = paidPercent(paid, total);
  const backgroundColor = percent >= 99 ? colors.brand600 : colors.warningText;
  return (
    <View style={[styles.track, { backgroundColor: colors.borderStrong }]}>
      <View style={[styles.fill, { width: `${percent}%`, backgroundColor }]} />
    </View>
  );
}

const styles = StyleSheet.create({
  track: { height: 4, borderRadius: 2, overflow: 'hidden' },
  fill: { height: 4 },
});
