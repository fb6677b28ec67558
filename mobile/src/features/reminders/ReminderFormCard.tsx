import { StyleSheet, View } from 'react-native';
import { AppText } from '../../components/AppText';
import { Button } from '../../components/Button';
import { Card } from '../../components/Card';
import { DraftField } from '../../components/DraftFields';
import { MobileDateField, MobileTimeField } from '../../components/dateTimeFields';
import { SwitchRow } from '../../components/SwitchRow';
import { useDraft } from '../../lib/drafts';
import { space } from '../../theme/scale';
import { ReminderRecipients } from './ReminderRecipients';
import { deviceTimeZone } from './reminderTimes';
import type { ReminderForm } from './useReminders';

type ReminderFormCardProps = { form: ReminderForm; isCommon: boolean };

export function ReminderFormCard({ form, isCommon }: ReminderFormCardProps) {
  const { drafts, editing, saveM } = form;
  return (
    <Card title={editing ? 'Изменение напоминания' : undefined} label="Напоминание">
      <DraftField drafts={drafts} name="text" placeholder="Что напомнить" multiline />
      <When drafts={drafts} />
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

function When({ drafts }: Pick<ReminderForm, 'drafts'>) {
  const date = useDraft(drafts, 'date');
  const time = useDraft(drafts, 'time');
  return (
    <View style={styles.when}>
      <View style={styles.date}>
        <MobileDateField
          label="Дата"
          value={date}
          onChange={(next) => drafts.setState({ date: next })}
        />
      </View>
      <View style={styles.time}>
        <MobileTimeField
          label="Время"
          value={time}
          onChange={(next) => drafts.setState({ time: next })}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  when: { flexDirection: 'row', gap: space.m },
  date: { flex: 3 },
  time: { flex: 2 },
});
