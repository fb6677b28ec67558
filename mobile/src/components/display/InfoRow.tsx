import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { space, tabular } from '@/theme/scale';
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
};

/** A muted label with its value at the right. */
export function InfoRow({ label, value, tone, strong, stacked }: InfoRowProps) {
  const shown = value === '' ? '—' : (value ?? '—');
  return (
    <View style={stacked ? styles.stacked : styles.row}>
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
          tone={tone ?? 'text'}
          selectable
          style={!stacked && styles.value}
        >
          {shown}
        </AppText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 24,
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
