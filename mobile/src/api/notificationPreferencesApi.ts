import { apiRequest } from '@/lib/apiClient';

export type NotificationChannelFlags = {
  inApp?: boolean;
  email?: boolean;
  webPush?: boolean;
  fcm?: boolean;
  apns?: boolean;
};

/** By event group. Groups that the app doesn't know are sent back as they came. */
export type NotificationEventFlags = Record<string, boolean>;

export type NotificationPreferences = {
  channelFlags?: NotificationChannelFlags;
  eventFlags?: NotificationEventFlags;
  /** Absent counts as true. */
  soundEnabled?: boolean;
  soundFlags?: NotificationEventFlags;
  /** Hours and minutes, possibly with seconds. */
  dndStart?: string | null;
  dndEnd?: string | null;
  timezone?: string;
  criticalAlways?: boolean;
};

export const fetchNotificationPreferences = () =>
  apiRequest<NotificationPreferences>('/notifications/preferences', 'GET');

/** Fields that are not sent stay; a record of flags is replaced as a whole. */
export const patchNotificationPreferences = (patch: NotificationPreferences) =>
  apiRequest('/notifications/preferences', 'PATCH', patch);
