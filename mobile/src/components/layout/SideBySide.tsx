import { Children, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { space } from '@/theme/scale';

type SideBySideProps = {
  children: ReactNode;
  /** Keeps the fields level when one of their labels wraps. */
  alignBottom?: boolean;
};

/** Fields or `wide` buttons that share one line equally. */
export function SideBySide({ children, alignBottom }: SideBySideProps) {
  return (
    <View style={[styles.row, alignBottom && styles.bottom]}>
      {Children.map(children, (child) => child && <View style={styles.cell}>{child}</View>)}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: space.s },
  bottom: { alignItems: 'flex-end' },
  cell: { flex: 1 },
});
