import { StyleSheet, View } from 'react-native';
import { Button } from '@/components/controls/Button';
import { SwitchRow } from '@/components/controls/SwitchRow';
import { AppText } from '@/components/display/AppText';
import { DraftDate, DraftField, DraftTime } from '@/components/fields/DraftFields';
import { Card } from '@/components/layout/Card';
import { space } from '@/theme/scale';
import { ReminderRecipients } from './ReminderRecipients';
import { deviceTimeZone } from './reminderTimes';
import type { ReminderForm } from './useReminders';

type ReminderFormCardProps = { form: ReminderForm; isCommon: boolean };

export function ReminderFormCard({ form, isCommon }: ReminderFormCardProps) {
  const { drafts, editing, saveM } = form;
  return (
    <Card title={editing ? 'Изменение напоминания' : undefined} label="Напоминание">
      <DraftField drafts={drafts} name="text" placeholder="Что напомнить" multiline />
      <View style={styles.when}>
        <View style={styles.date}>
          <DraftDate drafts={drafts} name="date" label="Дата" />
        </View>
        <View style={styles.time}>
          <DraftTime drafts={drafts} name="time" label="Время" />
        </View>
      </View>
      {editing && editing.timezone !== deviceTimeZone() && (
        <AppText kind="caption" tone="textMuted">
          {`Время по часовому поясу ${editing.timezone}`}
        </AppText>
      )}
      {/* How it goes out is settled when a reminder is made. */}
      <SwitchRow
        title="Дублировать на почту"
        value={form.byMail}
        disabled={editing !== null}
        onChange={form.setByMail}
      />
      {isCommon && <ReminderRecipients form={form} />}
      <Button
        main
        title={editing ? 'Сохранить' : 'Создать'}
        busy={saveM.isPending}
        onPress={() => saveM.mutate(isCommon)}
      />
    </Card>
  );
}

const styles = StyleSheet.create({
  when: { flexDirection: 'row', gap: space.m },
  date: { flex: 3 },
  time: { flex: 2 },
});
