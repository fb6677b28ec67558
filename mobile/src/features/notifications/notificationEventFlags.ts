import type { NotificationEventFlags } from '@/api/notificationPreferencesApi';

/** The groups of events that have a switch, in their order on the screen. */
export const NOTIFICATION_EVENT_GROUP_OPTIONS = [
  { key: 'tasks', label: 'Задачи' },
  { key: 'mail', label: 'Почта / CRM' },
  { key: 'reminders', label: 'Напоминания' },
  { key: 'ai', label: 'ИИ и Tavrix' },
  { key: 'money', label: 'Деньги' },
  { key: 'integrations', label: 'Интеграции' },
  { key: 'communications', label: 'Коммуникации / мессенджеры' },
] as const;

export const defaultNotificationEventFlagsDto = (): NotificationEventFlags =>
  Object.fromEntries(NOTIFICATION_EVENT_GROUP_OPTIONS.map(({ key }) => [key, true]));

/** What was received may lack groups, and have some that the app doesn't know: those stay. */
export const mergeEventFlagsDto = (
  received: Record<string, unknown> | null | undefined,
): NotificationEventFlags => ({
  ...defaultNotificationEventFlagsDto(),
  ...Object.fromEntries(Object.entries(received ?? {}).map(([key, flag]) => [key, Boolean(flag)])),
});
