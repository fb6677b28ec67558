import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { control, space, tabular } from '@/theme/scale';
import type { ColorTokens } from '@/theme/tokens';
import { AppText } from './AppText';

type InfoRowProps = {
  label: string;
  /** Text, or an element such as a `Pill`. An empty value shows as «—». */
  value: ReactNode;
  tone?: keyof ColorTokens;
  /** For a total. */
  strong?: boolean;
  /** Puts the value under the label, for long text. */
  stacked?: boolean;
  /** Makes the value a link. */
  onPress?: () => void;
};

/** A muted label with its value at the right. */
export function InfoRow({ label, value, tone, strong, stacked, onPress }: InfoRowProps) {
  const shown = value === '' ? '—' : (value ?? '—');
  const layout = stacked ? styles.stacked : styles.row;
  const content = (
    <>
      <AppText
        kind={stacked ? 'caption' : 'second'}
        tone="textMuted"
        style={!stacked && styles.label}
      >
        {label}
      </AppText>
      {typeof shown === 'object' ? (
        <View style={styles.element}>{shown}</View>
      ) : (
        <AppText
          kind={strong ? 'strong' : 'text'}
          tone={tone ?? (onPress ? 'brand600' : 'text')}
          selectable={!onPress}
          style={!stacked && styles.value}
        >
          {shown}
        </AppText>
      )}
    </>
  );
  if (!onPress) return <View style={layout}>{content}</View>;
  return (
    <Pressable accessibilityRole="button" hitSlop={LINK_SLOP} onPress={onPress} style={layout}>
      {content}
    </Pressable>
  );
}

const ROW_HEIGHT = 24;
const LINK_SLOP = (control.small - ROW_HEIGHT) / 2;

const styles = StyleSheet.create({
  row: {
    minHeight: ROW_HEIGHT,
    flexDirection: 'row',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    gap: space.m,
  },
  stacked: { gap: 2 },
  label: { maxWidth: '55%' },
  value: { flex: 1, textAlign: 'right', ...tabular },
  element: { flexShrink: 1 },
});
