import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/components/display/AppText';
import { space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';

type CardPartProps = {
  title?: string;
  /** The accessibility label. */
  label?: string;
  children: ReactNode;
};

/** A part of a card under a line from edge to edge, where a card inside the card would be cramped. */
export function CardPart({ title, label, children }: CardPartProps) {
  const { colors } = useAppTheme();
  return (
    <View aria-label={label} style={stylesOf(colors).part}>
      {title ? (
        <AppText kind="cardTitle" accessibilityRole="header">
          {title}
        </AppText>
      ) : null}
      {children}
    </View>
  );
}

const stylesOf = themedStyles((colors) => ({
  part: {
    gap: space.m,
    marginTop: space.xs,
    marginHorizontal: -space.l,
    paddingHorizontal: space.l,
    paddingTop: space.l,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderColor: colors.borderStrong,
  },
}));
