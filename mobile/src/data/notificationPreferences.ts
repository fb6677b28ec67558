import { useQuery } from '@tanstack/react-query';
import { fetchNotificationPreferences } from '@/api/notificationPreferencesApi';

export const useNotificationPreferences = () =>
  useQuery({
    queryKey: ['notifications', 'preferences'],
    queryFn: fetchNotificationPreferences,
  });
