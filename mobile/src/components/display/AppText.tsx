import { StyleSheet, Text, type TextProps, type TextStyle } from 'react-native';
import { type as scale } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';
import type { ColorTokens } from '@/theme/tokens';

export type AppTextProps = TextProps & {
  kind?: keyof typeof scale;
  tone?: keyof ColorTokens;
};

/** A text in one of the sizes of the scale and one of the colours of the palette. */
export function AppText({ kind = 'text', tone = 'text', style, ...text }: AppTextProps) {
  const { colors } = useAppTheme();
  return <Text {...text} style={[sizes[kind], tonesOf(colors)[tone], style]} />;
}

// Built once: lists render thousands of texts.
const sizes = StyleSheet.create(scale);
const tonesOf = themedStyles(
  (colors) =>
    Object.fromEntries(Object.entries(colors).map(([tone, color]) => [tone, { color }])) as Record<
      keyof ColorTokens,
      TextStyle
    >,
);
