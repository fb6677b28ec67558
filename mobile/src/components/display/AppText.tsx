import type { ReactNode } from 'react';
import { StyleSheet, Text, type TextProps, type TextStyle } from 'react-native';
import { unbrokenSums } from '@/format/unbrokenSums';
import { type as scale } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';
import type { ColorTokens } from '@/theme/tokens';

export type AppTextProps = TextProps & {
  kind?: keyof typeof scale;
  tone?: keyof ColorTokens;
};

/** A text in one of the sizes of the scale and one of the colours of the palette. */
export function AppText({ kind = 'text', tone = 'text', style, children, ...text }: AppTextProps) {
  const { colors } = useAppTheme();
  return (
    <Text {...text} style={[sizes[kind], tonesOf(colors)[tone], style]}>
      {/* A phone number or a text that the user copies must arrive as it is stored. */}
      {text.selectable ? children : unbroken(children)}
    </Text>
  );
}

// Sums are formatted with plain spaces, because they also go into fields, messages and files.
function unbroken(children: ReactNode): ReactNode {
  if (Array.isArray(children)) return children.map(unbroken);
  return typeof children === 'string' ? unbrokenSums(children) : children;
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
