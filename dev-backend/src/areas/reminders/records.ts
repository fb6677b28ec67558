import type { NewReminder } from '@/api/remindersApi';
import { badRequest } from '../../core/errors';
import { textOf } from '../../core/http';
import { notices } from '../../core/notices';
import type { Me } from '../../core/sessions';
import { Collection } from '../../core/store';

export type Reminder = {
  userId: string;
  text: string;
  status: 'pending' | 'sent' | 'done' | 'snoozed' | 'cancelled';
  /** "common": the recipient's part of a reminder for several. */
  createdBy: 'user' | 'common';
  commonId: string | null;
  remindAtUtc: string;
  timezone: string;
  localDate: string;
  localTime: string;
  channel: 'email' | 'in_app';
};

export type CommonReminder = {
  ownerId: string;
  text: string;
  dueAt: string;
  cancelled: boolean;
  /** Who has no more to do with it. */
  settledBy: string[];
};

export const reminders = new Collection<Reminder>();
export const commonReminders = new Collection<CommonReminder>();

/** The wall clock of an instant in a time zone. */
export function clockIn(timezone: string, at: number) {
  // Sweden writes its dates as ISO does.
  const text = new Intl.DateTimeFormat('sv-SE', {
    timeZone: timezone,
    dateStyle: 'short',
    timeStyle: 'medium',
  }).format(at);
  const [localDate = '', localTime = ''] = text.split(' ');
  return { localDate, localTime };
}

const asUtc = ({ localDate, localTime }: { localDate: string; localTime: string }) =>
  Date.parse(`${localDate}T${localTime}Z`);

export function whenOf({ localDate, localTime, timezone }: Partial<NewReminder>) {
  const wall = { localDate: textOf(localDate), localTime: textOf(localTime) };
  const zone = textOf(timezone);
  const wanted = asUtc(wall);
  if (Number.isNaN(wanted)) throw badRequest('Укажите дату и время.');
  try {
    // The offset of the first guess may be that of the other side of a clock change.
    let at = wanted;
    for (let step = 0; step < 2; step++) at += wanted - asUtc(clockIn(zone, at));
    return { ...wall, timezone: zone, remindAtUtc: new Date(at).toISOString() };
  } catch {
    throw badRequest('Неизвестный часовой пояс.');
  }
}

export function contentOf(body: Partial<NewReminder>) {
  const text = textOf(body.text);
  if (!text) throw badRequest('Укажите текст напоминания.');
  return { text, ...whenOf(body) };
}

export const isWaiting = ({ status }: Reminder) => status === 'pending' || status === 'snoozed';

/** A reminder that the user has handled needs no notice any more. */
export function hush({ company, user }: Me, reminderId: string) {
  for (const { id, readAt, payload } of notices.of(company).where('userId', user.id)) {
    if (readAt || payload.reminderId !== reminderId) continue;
    notices.of(company).update(id, { readAt: new Date().toISOString() });
  }
}
