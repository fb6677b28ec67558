import type { NotificationPayload } from '@/api/inAppNotificationsApi';
import { wantsNotice } from './notificationPreferences';
import type { Me } from './sessions';
import { Collection } from './store';

/** What the bell of one person shows; the payload says where a tap leads. */
export type Notice = {
  userId: string;
  type: string;
  title: string | null;
  body: string | null;
  /** "mail" for incoming e-mails. */
  source: string | null;
  readAt: string | null;
  payload: NotificationPayload;
};

export const notices = new Collection<Notice>();

type NewNotice = Partial<Notice> & Pick<Notice, 'type' | 'payload'> & { createdAt?: string };

/** Sends one notice to each of the users, unless their preferences turn it off. */
export function notify(company: { id: string }, userIds: Iterable<string>, notice: NewNotice) {
  for (const userId of new Set(userIds)) {
    if (!wantsNotice(company, userId, notice)) continue;
    notices
      .of(company)
      .insert({ title: null, body: null, source: null, readAt: null, ...notice, userId });
  }
}

type Source = (me: Me) => void;
const sources: Source[] = [];

/**
 * For what becomes due by itself: the source runs before somebody's notices are listed and makes
 * those that are missing, so no timer is needed.
 */
export const beforeNotices = (source: Source) => sources.push(source);
export const makeDueNotices: Source = (me) => {
  for (const source of sources) source(me);
};
