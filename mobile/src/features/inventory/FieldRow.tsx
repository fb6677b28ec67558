import { Children, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { space } from '@/theme/scale';

/** Controls side by side, all of one width. */
export const FieldRow = ({ children }: { children: ReactNode }) => (
  <View style={styles.row}>
    {Children.map(children, (child) => child && <View style={styles.cell}>{child}</View>)}
  </View>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'flex-end', gap: space.s },
  cell: { flex: 1, minWidth: 0 },
});
