import { StyleSheet, View } from 'react-native';
import type { LoginHistoryEntry } from '@/api/loginHistoryApi';
import { AppText } from '@/components/display/AppText';
import { Avatar } from '@/components/display/Avatar';
import { formatDateTimeRu } from '@/format/formatDateTimeRu';
import { space, tabular } from '@/theme/scale';

export function LoginRow({ item }: { item: LoginHistoryEntry }) {
  const { occurredAt, userName, userEmail, userId, source, userAgent, ip } = item;
  return (
    <View style={styles.row}>
      <Avatar name={userName || userEmail || '—'} />
      <View style={styles.texts}>
        <AppText kind="strong" style={tabular}>
          {formatDateTimeRu(occurredAt)}
        </AppText>
        <AppText>{userName || '—'}</AppText>
        <AppText kind="second" tone="textSecondary">
          {userEmail || userId}
        </AppText>
        <AppText kind="caption" tone="textMuted" selectable style={styles.details}>
          {`Источник: ${source || '—'}\nКлиент / UA: ${userAgent || '—'}\nIP: ${ip || '—'}`}
        </AppText>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'flex-start', gap: space.m },
  texts: { flex: 1 },
  details: { marginTop: space.xs },
});
