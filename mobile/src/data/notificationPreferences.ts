import { useQuery } from '@tanstack/react-query';
import { fetchNotificationPreferences } from '@/api/notificationPreferencesApi';

export const NOTIFICATION_PREFERENCES_KEY = ['notifications', 'preferences'] as const;

export const useNotificationPreferences = () =>
  useQuery({ queryKey: NOTIFICATION_PREFERENCES_KEY, queryFn: fetchNotificationPreferences });
