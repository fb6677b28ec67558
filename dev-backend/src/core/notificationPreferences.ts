import type { NotificationPreferences } from '@/api/notificationPreferencesApi';
import { Collection } from './store';

type Settings = Required<NotificationPreferences>;

const preferences = new Collection<{ userId: string; settings: Settings }>();

const everyGroup = () => ({
  tasks: true,
  mail: true,
  reminders: true,
  ai: true,
  money: true,
  integrations: true,
  communications: true,
});

const rowOf = (company: { id: string }, userId: string) =>
  preferences.of(company).find('userId', userId) ??
  preferences.of(company).insert({
    userId,
    settings: {
      channelFlags: { inApp: true, email: true, webPush: false, fcm: false, apns: false },
      eventFlags: everyGroup(),
      soundEnabled: true,
      soundFlags: everyGroup(),
      dndStart: null,
      dndEnd: null,
      timezone: 'Europe/Moscow',
      criticalAlways: false,
    },
  });

/** The user's notification settings in this company. */
export const preferencesOf = (company: { id: string }, userId: string): Settings =>
  rowOf(company, userId).settings;

export function savePreferences(
  company: { id: string },
  userId: string,
  patch: NotificationPreferences,
) {
  const { id, settings } = rowOf(company, userId);
  preferences.of(company).update(id, { settings: { ...settings, ...patch } as Settings });
}

const GROUPS: Record<string, string> = { task: 'tasks', reminder: 'reminders' };

/** Whether the user wants this notice. Kinds without a switch are always delivered. */
export function wantsNotice(
  company: { id: string },
  userId: string,
  { type, source }: { type: string; source?: string | null },
): boolean {
  const { channelFlags, eventFlags } = preferencesOf(company, userId);
  const group = source === 'mail' ? 'mail' : GROUPS[type.split('_')[0] ?? ''];
  return channelFlags?.inApp !== false && (!group || eventFlags?.[group] !== false);
}
