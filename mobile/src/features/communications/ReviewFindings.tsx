import { StyleSheet, Text } from 'react-native';
import type { NegotiationReviewDetail } from '@/api/commApi';
import { AppText } from '@/components/display/AppText';

const FINDINGS = [
  ['summary', 'Суть: '],
  ['tone', 'Тональность: '],
  ['nextStep', 'Следующий шаг: '],
  ['objections', 'Возражения: '],
  ['agreements', 'Договорённости: '],
  ['risks', 'Риски: '],
  ['lastContactByChannel', 'Каналы: '],
] as const;

export function ReviewFindings({ payload }: Pick<NegotiationReviewDetail, 'payload'>) {
  if (!payload) return null;
  return (
    <>
      {FINDINGS.map(([field, label]) => {
        const value = payload[field];
        const text = Array.isArray(value) ? value.join('; ') : value;
        return text ? (
          <AppText key={field} kind="second" selectable>
            <Text style={styles.label}>{label}</Text>
            {text}
          </AppText>
        ) : null;
      })}
      {payload.disclaimer ? (
        <AppText kind="caption" tone="textMuted">
          {payload.disclaimer}
        </AppText>
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({ label: { fontWeight: '700' } });
