import { Text, type TextProps } from 'react-native';
import { type as scale } from '../theme/scale';
import { useAppTheme } from '../theme/ThemeProvider';
import type { ColorTokens } from '../theme/tokens';

export type AppTextProps = TextProps & {
  kind?: keyof typeof scale;
  tone?: keyof ColorTokens;
};

/** A text in one of the sizes of the scale and one of the colours of the palette. */
export function AppText({ kind = 'text', tone = 'text', style, ...text }: AppTextProps) {
  const { colors } = useAppTheme();
  return <Text {...text} style={[scale[kind], { color: colors[tone] }, style]} />;
}
