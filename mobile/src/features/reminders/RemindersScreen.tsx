import AlarmClock from 'lucide-react-native/icons/alarm-clock';
import { type Ref, useImperativeHandle, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import type { Reminder } from '@/api/remindersApi';
import { ChipRow } from '@/components/controls/Chips';
import { List } from '@/components/lists/List';
import { ListState } from '@/components/lists/ListState';
import type { ListHandle } from '@/components/lists/listProps';
import type { Leaving } from '@/data/leaveForm';
import { useNotificationPreferences } from '@/data/notificationPreferences';
import { useFormSelector } from '@/data/useRecordForm';
import { asItems } from '@/lib/asItems';
import { useKeptState } from '@/navigation/useKeptState';
import { space } from '@/theme/scale';
import {
  CommonReminderCard,
  type CommonReminderCardProps,
  ReminderCard,
  type ReminderCardProps,
} from './ReminderCard';
import { ReminderFormCard } from './ReminderFormCard';
import { ReminderSettings } from './ReminderSettings';
import { useReminderForm, useReminderLists } from './useReminders';

const TABS = [
  { id: 'list', label: 'Мои' },
  { id: 'common', label: 'Общие' },
  { id: 'settings', label: 'Настройки' },
] as const;

type Tab = (typeof TABS)[number]['id'];

const isShown = ({ status, createdBy }: Reminder) =>
  status !== 'cancelled' && createdBy !== 'common';

/** Personal and common reminders. The shell shows this screen over the open module. */
type Props = {
  onLeave?: () => void;
  /** Filled in for the host, which closes the screen. */
  unsavedRef?: Ref<Leaving>;
};

export function RemindersScreen({ onLeave, unsavedRef }: Props) {
  const listRef = useRef<ListHandle>(null);
  const formState = useReminderForm();
  const hasText = useFormSelector(formState.form, ({ text }) => text !== '');
  // The tab is back with a text that a push has cut short: one for colleagues must reach them.
  const [tab, setTab] = useKeptState<Tab>(hasText ? 'reminder-tab' : undefined, () => 'list');
  useImperativeHandle(unsavedRef, () => formState.unsaved);
  const lists = useReminderLists(formState.stopEditing);
  // Loaded now, so that the settings tab opens with the stored values.
  useNotificationPreferences();

  const { remindersQ, commonQ, finish, putOff, remove, actOnCommon } = lists;
  const { canEdit, edit: startEditing } = formState;
  const edit = (reminder: Reminder) => {
    startEditing(reminder);
    listRef.current?.scrollToOffset({ offset: 0, animated: true });
  };
  const mine = asItems(remindersQ.data)
    .filter(isShown)
    .map((reminder) => ({
      reminder,
      canEdit,
      onFinish: finish,
      onPutOff: putOff,
      onEdit: edit,
      onRemove: remove,
    }));
  const common = asItems(commonQ.data).map((one) => ({ common: one, onAct: actOnCommon }));
  const rows: Row[] = tab === 'list' ? mine : tab === 'common' ? common : [];

  return (
    <List
      ref={listRef}
      data={rows}
      renderItem={renderRow}
      keyExtractor={keyOf}
      contentContainerStyle={styles.page}
      header={
        <View style={styles.head}>
          <ChipRow role="tab" options={TABS} value={tab} onChange={setTab} />
          {tab === 'settings' ? (
            <ReminderSettings onLeave={onLeave} />
          ) : (
            <>
              <ReminderFormCard state={formState} isCommon={tab === 'common'} />
              <ListState
                query={tab === 'list' ? remindersQ : commonQ}
                isEmpty={rows.length === 0}
                emptyText="Напоминаний пока нет."
                emptyIcon={AlarmClock}
              />
            </>
          )}
        </View>
      }
    />
  );
}

type Row = ReminderCardProps | CommonReminderCardProps;

const renderRow = ({ item }: { item: Row }) =>
  'common' in item ? <CommonReminderCard {...item} /> : <ReminderCard {...item} />;
const keyOf = (row: Row) => ('common' in row ? row.common.id : row.reminder.id);

const styles = StyleSheet.create({
  page: { padding: space.l },
  head: { gap: space.m },
});
