import { StyleSheet, View } from 'react-native';
import { space } from '@/theme/scale';

export function Swatches({ colours }: { colours: readonly string[] }) {
  return (
    <View style={styles.row}>
      {colours.map((backgroundColor, position) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a theme may use one colour twice.
        <View key={position} style={[styles.swatch, { backgroundColor }]} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: space.xs },
  swatch: { width: 20, height: 20, borderRadius: 5 },
});
