import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';

/** Buttons in a row that wraps. `divided` sets them off from the card above with a line. */
export function ActionRow({ divided, children }: { divided?: boolean; children: ReactNode }) {
  const { colors } = useAppTheme();
  const styles = stylesOf(colors);
  return <View style={[styles.row, divided && styles.divided]}>{children}</View>;
}

const stylesOf = themedStyles((colors) => ({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: space.s },
  divided: {
    paddingTop: space.s,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderColor: colors.border,
  },
}));
