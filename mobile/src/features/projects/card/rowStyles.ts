import { StyleSheet } from 'react-native';
import { control, space } from '@/theme/scale';
import { themedStyles } from '@/theme/themedStyles';

/** The card's lists scroll inside beyond this height. */
export const LIST_HEIGHT = 360;

export const rowStylesOf = themedStyles((colors) => ({
  row: {
    minHeight: control.small,
    gap: space.xs,
    paddingVertical: space.m,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderColor: colors.border,
  },
  line: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  grow: { flex: 1 },
}));
