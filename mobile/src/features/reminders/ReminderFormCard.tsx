import { StyleSheet, View } from 'react-native';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { FormDate, FormSwitch, FormText, FormTime } from '@/components/fields/FormFields';
import { Card } from '@/components/layout/Card';
import { createOnce } from '@/data/createOnce';
import { useFormLocked, useFormReady, useFormValue } from '@/data/useRecordForm';
import { space } from '@/theme/scale';
import { ReminderRecipients } from './ReminderRecipients';
import { deviceTimeZone } from './reminderTimes';
import type { ReminderFormState } from './useReminders';

type ReminderFormCardProps = { state: ReminderFormState; isCommon: boolean };

export function ReminderFormCard({ state, isCommon }: ReminderFormCardProps) {
  const { form, saveM } = state;
  const editing = useFormValue(form, 'editing');
  const isLocked = useFormLocked(form);
  const isReady = useFormReady(form);
  const save = () => saveM.mutate(isCommon);
  return (
    <Card title={editing ? 'Изменение напоминания' : undefined} label="Напоминание">
      <FormText form={form} name="text" placeholder="Что напомнить" multiline />
      <View style={styles.when}>
        <View style={styles.date}>
          <FormDate form={form} name="date" label="Дата" />
        </View>
        <View style={styles.time}>
          <FormTime form={form} name="time" label="Время" />
        </View>
      </View>
      {editing && editing.content.timezone !== deviceTimeZone() && (
        <AppText kind="caption" tone="textMuted">
          {`Время по часовому поясу ${editing.content.timezone}`}
        </AppText>
      )}
      {/* The channel and the recipients can't be changed once a reminder exists. */}
      <FormSwitch
        form={form}
        name="byMail"
        title="Дублировать на почту"
        disabled={editing !== null}
      />
      {isCommon && <ReminderRecipients state={state} disabled={editing !== null || isLocked} />}
      <Button
        main
        title={editing ? 'Сохранить' : 'Создать'}
        busy={saveM.isPending}
        disabled={!isReady}
        onPress={() => (editing ? save() : createOnce(state, save))}
      />
    </Card>
  );
}

const styles = StyleSheet.create({
  when: { flexDirection: 'row', gap: space.m },
  date: { flex: 3 },
  time: { flex: 2 },
});
