/*
 * Sends a support ticket to the platform; the category is optional.
 */
import { apiRequest } from '@/lib/apiClient';

export const createPlatformSupportTicket = (ticket: {
  subject: string;
  body: string;
  category?: string;
}) => apiRequest('/support/platform/tickets', 'POST', ticket);
