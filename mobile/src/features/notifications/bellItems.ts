import type { ChronicleEvent } from '@/api/chronicleApi';
import type { InAppNotification, NotificationPayload } from '@/api/inAppNotificationsApi';
import { trimmedText } from '@/format/looseValues';
import { isChronicleBellRelevant, parseBellTime } from './headerBellReadState';

/** One row of the bell's list. */
export type BellItem = { key: string; id: string; createdAt: string; unread: boolean } & (
  | {
      kind: 'user';
      title: string;
      body: string;
      payload: NotificationPayload | null | undefined;
    }
  | { kind: 'chronicle'; chronicleEvent: ChronicleEvent }
);

const SHOWN_OF_EACH = 40;

/** These belong to the reminders, which have a badge of their own. */
export const isReminderNotice = ({ type, payload }: InAppNotification) =>
  type === 'reminder_due' ||
  payload?.kind === 'reminder_due' ||
  payload?.entityType === 'advisor_reminder';

export const isUnread = ({ readAt }: InAppNotification) => !readAt;

const userNotificationTitle = ({ title, source }: InAppNotification): string =>
  trimmedText(title) || (source === 'mail' ? 'Новое входящее письмо' : 'Уведомление');

function userNotificationBody({ body, payload }: InAppNotification): string {
  const subject = trimmedText(payload?.subject);
  const from = trimmedText(payload?.fromLabel);
  return (
    trimmedText(body) ||
    (subject && from ? `${subject} от ${from}` : subject) ||
    'Открыть уведомление'
  );
}

const newestFirst = (a: { createdAt: string }, b: { createdAt: string }) =>
  parseBellTime(b.createdAt) - parseBellTime(a.createdAt);

export const noticeItems = (notices: readonly InAppNotification[]): BellItem[] =>
  notices
    .filter((notice) => !isReminderNotice(notice))
    .sort(newestFirst)
    .slice(0, SHOWN_OF_EACH)
    .map((notice) => ({
      key: `user-${notice.id}`,
      kind: 'user',
      id: notice.id,
      createdAt: notice.createdAt,
      unread: isUnread(notice),
      title: userNotificationTitle(notice),
      body: userNotificationBody(notice),
      payload: notice.payload,
    }));

export const eventItems = (events: readonly ChronicleEvent[], lastReadAt: number): BellItem[] =>
  events
    .filter(isChronicleBellRelevant)
    .sort(newestFirst)
    .slice(0, SHOWN_OF_EACH)
    .map((event) => ({
      key: `chronicle-${event.id}`,
      kind: 'chronicle',
      id: event.id,
      createdAt: event.createdAt,
      unread: parseBellTime(event.createdAt) > lastReadAt,
      chronicleEvent: event,
    }));
