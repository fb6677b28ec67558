import { useQuery } from '@tanstack/react-query';
import {
  actCommonReminder,
  createCommonReminder,
  createReminder,
  deleteReminder,
  listCommonReminders,
  listReminderStaff,
  listReminders,
  type Reminder,
  type ReminderStatusChange,
  updateReminder,
  updateReminderStatus,
} from '@/api/remindersApi';
import { BELL_NEWS_KEY } from '@/data/bellKeys';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { refresh } from '@/lib/queryClient';
import { useToday } from '@/lib/useToday';
import { notifyInfo } from '@/toast';
import {
  deviceTimeZone,
  reminderEditorYmdHmFromDto,
  reminderTimeZone,
  USUAL_TIME,
} from './reminderTimes';

const REMINDERS_KEY = ['reminders'] as const;
const POLL_MS = 60_000;
const HOUR_MS = 3_600_000;

/** Also refetches the common reminders and the staff, whose keys start with this one. */
const refreshReminders = () => refresh(REMINDERS_KEY);

/** The reminders of the user and those for several colleagues, each with what can be done to it. */
export function useReminderLists(onRemoved: (id: string) => void) {
  const remindersQ = useQuery({
    queryKey: REMINDERS_KEY,
    queryFn: () => listReminders(200),
    refetchInterval: POLL_MS,
  });
  const commonQ = useQuery({
    queryKey: [...REMINDERS_KEY, 'common'],
    queryFn: listCommonReminders,
    refetchInterval: POLL_MS,
  });
  const { mutate: setStatus } = useAction(
    async ({ id, ...change }: { id: string } & ReminderStatusChange) => {
      await updateReminderStatus(id, change);
      // A handled reminder no longer counts in the header's badge.
      void refresh(BELL_NEWS_KEY);
      await refreshReminders();
    },
    { rowId: ({ id }) => id, errorText: 'Не удалось обновить' },
  );
  // These two fail silently: the reminder simply stays in the list.
  const { mutate: remove } = useAction(
    async (id: string) => {
      await deleteReminder(id);
      onRemoved(id);
      await refreshReminders();
    },
    { rowId: (id) => id, report: 'none' },
  );
  const { mutate: actOnOne } = useAction(
    ({ id, action }: { id: string; action: 'done' | 'delete' }) =>
      actCommonReminder(id, action).then(refreshReminders),
    { rowId: ({ id }) => id, report: 'none' },
  );
  const finish = (id: string) => setStatus({ id, status: 'done' });
  const putOff = (id: string) =>
    setStatus({
      id,
      status: 'snoozed',
      snoozeToUtc: new Date(Date.now() + HOUR_MS).toISOString(),
    });
  const actOnCommon = (id: string, action: 'done' | 'delete') => actOnOne({ id, action });
  return { remindersQ, commonQ, finish, putOff, remove, actOnCommon };
}

type ReminderFields = {
  text: string;
  date: string;
  time: string;
  byMail: boolean;
  recipientIds: string[];
  /** The personal reminder that is being edited. */
  editing: { id: string; timezone: string } | null;
};

async function sendReminder(fields: ReminderFields, isCommon: boolean) {
  const { text, date, time, byMail, recipientIds, editing } = fields;
  const content = {
    text: text.trim(),
    localDate: date,
    localTime: `${time.trim().slice(0, 5) || USUAL_TIME}:00`,
    timezone: editing?.timezone ?? deviceTimeZone(),
  };
  if (!content.text || !date) throw new Error('Заполните текст и дату');
  const channel = byMail ? 'email' : 'in_app';
  if (editing) return updateReminder(editing.id, content);
  if (!isCommon) return createReminder({ ...content, channel });
  if (recipientIds.length === 0) throw new Error('Выберите получателей');
  return createCommonReminder({ ...content, channel, recipientIds });
}

/** One form for new reminders of both kinds and for editing a personal one. */
export function useReminderForm() {
  const today = useToday();
  const form = useRecordForm<ReminderFields>({
    keptAs: 'reminder',
    empty: {
      text: '',
      date: today,
      time: USUAL_TIME,
      byMail: false,
      recipientIds: [],
      editing: null,
    },
  });
  const staffQ = useQuery({
    queryKey: [...REMINDERS_KEY, 'staff'],
    queryFn: listReminderStaff,
    staleTime: 300_000,
  });

  const saveM = useAction(
    async (isCommon: boolean) => {
      await form.submit((fields) => sendReminder(fields, isCommon), {
        clear: ['text', 'recipientIds', 'editing'],
      });
      await refreshReminders();
      notifyInfo('Сохранено');
    },
    { errorText: 'Не удалось сохранить' },
  );

  const edit = (reminder: Reminder) => {
    const { date, time } = reminderEditorYmdHmFromDto({
      ...reminder,
      fallbackTimeZone: deviceTimeZone(),
    });
    const editing = { id: reminder.id, timezone: reminderTimeZone(reminder) };
    form.set({ text: reminder.text, date, time: time || USUAL_TIME, editing });
  };

  /** The form has no way to cancel, so it would go on saving into a deleted reminder. */
  const stopEditing = (id: string) => {
    if (form.getValues().editing?.id === id) form.reset(['editing']);
  };

  return { form, staffQ, edit, stopEditing, saveM };
}

export type ReminderFormState = ReturnType<typeof useReminderForm>;
