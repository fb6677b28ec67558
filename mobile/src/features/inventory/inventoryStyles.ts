import { StyleSheet } from 'react-native';
import { radius, space, tabular } from '@/theme/scale';
import { themedStyles } from '@/theme/themedStyles';

export const layout = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  column: { gap: space.s },
  grow: { flex: 1 },
  figure: { ...tabular, textAlign: 'right' },
});

export const framesOf = themedStyles((colors) => ({
  /** A box inside a card. */
  box: {
    gap: space.s,
    padding: space.m,
    borderRadius: radius.field,
    borderWidth: 1,
    borderColor: colors.border,
  },
  /** A row under a line, where a box inside the card would leave its actions too little width. */
  divided: {
    gap: space.s,
    paddingTop: space.m,
    paddingBottom: space.xs,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderColor: colors.borderStrong,
  },
  /** The product that a link points at. */
  highlight: { borderWidth: 2, borderColor: colors.brand600 },
}));
