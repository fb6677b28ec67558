import type { ReactNode } from 'react';
import { View } from 'react-native';
import { radius, space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';

/** A tinted group inside a card. */
export function InsetBox({ children }: { children: ReactNode }) {
  const { colors } = useAppTheme();
  return <View style={stylesOf(colors).box}>{children}</View>;
}

const stylesOf = themedStyles((colors) => ({
  box: {
    gap: space.s,
    padding: space.m,
    borderRadius: radius.field,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.accentSofter,
  },
}));
