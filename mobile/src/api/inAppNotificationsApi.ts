import { apiRequest } from '@/lib/apiClient';
import { path } from '@/lib/apiPath';

/**
 * What a notice or a push is about. It comes from many senders, so each value counts only when it
 * is a text.
 */
export type NotificationPayload = {
  kind?: unknown;
  entityType?: unknown;
  entityId?: unknown;
  taskId?: unknown;
  reminderId?: unknown;
  emailId?: unknown;
  crmContactId?: unknown;
  contactId?: unknown;
  dealId?: unknown;
  projectId?: unknown;
  counterpartyId?: unknown;
  documentId?: unknown;
  href?: unknown;
  text?: unknown;
  subject?: unknown;
  fromLabel?: unknown;
};

export type InAppNotification = {
  id: string;
  type: string;
  title?: string | null;
  body?: string | null;
  source?: string | null;
  createdAt: string;
  /** Not set while unread. */
  readAt?: string | null;
  payload?: NotificationPayload | null;
};

export const fetchUserInAppNotifications = (limit = 50) =>
  apiRequest<InAppNotification[]>(path`/notifications?limit=${limit}`, 'GET');

export const markUserInAppNotificationsRead = (ids: string[]) =>
  apiRequest('/notifications/read', 'POST', { ids });

export const markNotificationsReadByEntity = (entityType: string, entityId: string) =>
  apiRequest('/notifications/read-by-entity', 'POST', { entityType, entityId });
