import { Children, isValidElement, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';

/** Buttons in a row that wraps. `divided` sets them off from the card above with a line. */
export function ActionRow({ divided, children }: { divided?: boolean; children: ReactNode }) {
  const { colors } = useAppTheme();
  const styles = stylesOf(colors);
  const row = (
    <View style={[styles.row, startsQuiet(children) && styles.outdented]}>{children}</View>
  );
  return divided ? <View style={styles.divided}>{row}</View> : row;
}

function startsQuiet(children: ReactNode) {
  const [first] = Children.toArray(children);
  return isValidElement<{ variant?: string }>(first) && !!first.props.variant?.startsWith('quiet');
}

const stylesOf = themedStyles((colors) => ({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: space.s },
  // A quiet button has no frame, so its title and not its padding lines up with the text above.
  outdented: { marginLeft: -space.s },
  divided: {
    paddingTop: space.s,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderColor: colors.border,
  },
}));
