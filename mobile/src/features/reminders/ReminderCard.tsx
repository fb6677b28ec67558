import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { CommonReminder, Reminder } from '@/api/remindersApi';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { Card } from '@/components/layout/Card';
import { useIsChanging } from '@/data/writes';
import { formatMinuteRu } from '@/format/formatDateTimeRu';
import { labelOf } from '@/format/labelOf';
import { space, tabular } from '@/theme/scale';

const STATUS_LABELS = {
  pending: 'Ожидает',
  sent: 'Отправлено',
  done: 'Выполнено',
  snoozed: 'Отложено',
  cancelled: 'Отменено',
};

type FrameProps = { text: string; facts: string[]; isOver: boolean; children: ReactNode };

function Frame({ text, facts, isOver, children }: FrameProps) {
  return (
    <Card style={styles.card}>
      <AppText kind="strong" tone={isOver ? 'textMuted' : 'text'}>
        {text}
      </AppText>
      <AppText kind="second" tone="textMuted" style={tabular}>
        {facts.join(' · ')}
      </AppText>
      <View style={styles.actions}>{children}</View>
    </Card>
  );
}

export type ReminderCardProps = {
  reminder: Reminder;
  canEdit: boolean;
  onFinish: (id: string) => void;
  onPutOff: (id: string) => void;
  onEdit: (reminder: Reminder) => void;
  onRemove: (id: string) => void;
};

export function ReminderCard({
  reminder,
  canEdit,
  onFinish,
  onPutOff,
  onEdit,
  onRemove,
}: ReminderCardProps) {
  const { id, text, status, remindAtUtc } = reminder;
  const disabled = useIsChanging(['reminder', id]);
  return (
    <Frame
      text={text}
      facts={[formatMinuteRu(remindAtUtc), labelOf(STATUS_LABELS, status)]}
      isOver={status === 'done'}
    >
      <Button variant="quiet" title="Готово" disabled={disabled} onPress={() => onFinish(id)} />
      <Button variant="quiet" title="+1 час" disabled={disabled} onPress={() => onPutOff(id)} />
      <Button
        variant="quiet"
        title="Изменить"
        disabled={disabled || !canEdit}
        onPress={() => onEdit(reminder)}
      />
      <Button
        variant="quietDanger"
        title="Удалить"
        disabled={disabled}
        onPress={() => onRemove(id)}
      />
    </Frame>
  );
}

export type CommonReminderCardProps = {
  common: CommonReminder;
  onAct: (id: string, action: 'done' | 'delete') => void;
};

export const CommonReminderCard = ({ common, onAct }: CommonReminderCardProps) => {
  const { id, text, dueAt, ownerName, cancelled } = common;
  const disabled = useIsChanging(['reminder', id]);
  return (
    <Frame
      text={text}
      facts={[formatMinuteRu(dueAt), ownerName, ...(cancelled ? ['отменено'] : [])]}
      isOver={cancelled}
    >
      <Button
        variant="quiet"
        title="Готово"
        disabled={disabled}
        onPress={() => onAct(id, 'done')}
      />
      <Button
        variant="quietDanger"
        title="Удалить"
        disabled={disabled}
        onPress={() => onAct(id, 'delete')}
      />
    </Frame>
  );
};

const styles = StyleSheet.create({
  card: { gap: space.xs, paddingBottom: space.xs, marginTop: space.m },
  // The negative margin aligns the button titles, not their padding, with the text above.
  actions: { flexDirection: 'row', flexWrap: 'wrap', marginHorizontal: -space.s },
});
