import { Children, type ReactNode } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { space } from '@/theme/scale';

type SideBySideProps = {
  children: ReactNode;
  /** Keeps the fields level when one of their labels wraps. */
  alignBottom?: boolean;
};

/** On a narrower phone, or with a larger font, half a line would cut a date or an ИНН. */
const MIN_WIDTH = 340;

/** Fields or `wide` buttons that share one line equally where there is room, else one below the other. */
export function SideBySide({ children, alignBottom }: SideBySideProps) {
  const { width, fontScale } = useWindowDimensions();
  if (width / fontScale < MIN_WIDTH) return <View style={styles.column}>{children}</View>;
  return (
    <View style={[styles.row, alignBottom && styles.bottom]}>
      {Children.map(children, (child) => child && <View style={styles.cell}>{child}</View>)}
    </View>
  );
}

const styles = StyleSheet.create({
  column: { gap: space.m },
  row: { flexDirection: 'row', gap: space.s },
  bottom: { alignItems: 'flex-end' },
  cell: { flex: 1 },
});
