import { apiRequest } from '@/lib/apiClient';

export type NotificationChannelFlags = {
  inApp?: boolean | null;
  email?: boolean | null;
  webPush?: boolean | null;
  fcm?: boolean | null;
  apns?: boolean | null;
};

/** By event group. Groups that the app doesn't know are sent back as they came. */
export type NotificationEventFlags = Record<string, boolean>;

export type NotificationPreferences = {
  channelFlags?: NotificationChannelFlags | null;
  eventFlags?: NotificationEventFlags | null;
  /** Absent counts as true. */
  soundEnabled?: boolean | null;
  soundFlags?: NotificationEventFlags | null;
  /** Hours and minutes, possibly with seconds. */
  dndStart?: string | null;
  dndEnd?: string | null;
  timezone?: string | null;
  criticalAlways?: boolean | null;
};

export const fetchNotificationPreferences = () =>
  apiRequest<NotificationPreferences>('/notifications/preferences', 'GET');

/** Fields that are not sent stay; a record of flags is replaced as a whole. */
export const patchNotificationPreferences = (patch: NotificationPreferences) =>
  apiRequest('/notifications/preferences', 'PATCH', patch);
