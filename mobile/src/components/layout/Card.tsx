import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';
import { AppText } from '@/components/display/AppText';
import { radius, space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';

type CardProps = {
  title?: string;
  /** The accessibility label of a card without a title. */
  label?: string;
  /** A muted line under the title. */
  hint?: string;
  /** At the right of the title: a button, a chip. */
  action?: ReactNode;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

export function Card({ title, label, hint, action, style, children }: CardProps) {
  const styles = stylesOf(useAppTheme().colors);
  return (
    <View aria-label={label} style={[styles.card, styles.padded, style]}>
      {title ? (
        <View style={styles.head}>
          <View style={styles.headText}>
            <AppText kind="cardTitle" accessibilityRole="header">
              {title}
            </AppText>
            {hint ? (
              <AppText kind="caption" tone="textMuted">
                {hint}
              </AppText>
            ) : null}
          </View>
          {action}
        </View>
      ) : null}
      {children}
    </View>
  );
}

/**
 * One row of a long list that looks like a card. The list is the page itself, so the card is rendered
 * in slices: `first` rounds the top, `last` the bottom.
 */
export function CardSlice({
  first,
  last,
  style,
  ...slice
}: ViewProps & { first?: boolean; last?: boolean }) {
  const styles = stylesOf(useAppTheme().colors);
  return (
    <View {...slice} style={[styles.slice, first && styles.first, last && styles.last, style]} />
  );
}

const line = StyleSheet.hairlineWidth;

const stylesOf = themedStyles((colors) => ({
  card: {
    borderRadius: radius.card,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.cardSurface,
  },
  padded: { padding: space.l, gap: space.m },
  head: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  headText: { flex: 1 },
  slice: {
    paddingHorizontal: space.l,
    paddingVertical: space.m,
    borderLeftWidth: 1,
    borderRightWidth: 1,
    borderBottomWidth: line,
    borderColor: colors.border,
    backgroundColor: colors.cardSurface,
  },
  first: {
    borderTopWidth: 1,
    borderTopLeftRadius: radius.card,
    borderTopRightRadius: radius.card,
  },
  last: {
    borderBottomWidth: 1,
    borderBottomLeftRadius: radius.card,
    borderBottomRightRadius: radius.card,
  },
}));
