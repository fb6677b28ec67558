import { apiRequest } from '@/lib/apiClient';
import { query, withQuery } from '@/lib/apiPath';

export type ChronicleEvent = {
  id: string;
  entityType: string;
  entityId?: string | null;
  action: string;
  createdAt: string;
  payload?: Record<string, unknown> | null;
};

export type ChroniclePage = { items?: ChronicleEvent[] | null; total?: number | null };

type ChronicleFilter = {
  entityType?: string;
  entityId?: string;
  userId?: string;
  from?: string;
  to?: string;
  limit?: number;
  offset?: number;
};

/** The whole company's feed, for owners and administrators. */
export const fetchChronicle = (filter: ChronicleFilter) =>
  apiRequest<ChroniclePage>(
    withQuery(
      '/chronicle',
      query(filter, 'entityType', 'entityId', 'userId', 'from', 'to', 'limit', 'offset'),
    ),
    'GET',
  );

/** The events in which the signed-in user took part, whatever `userId` says. */
export const fetchChronicleMe = (filter: ChronicleFilter) =>
  apiRequest<ChroniclePage>(
    withQuery(
      '/chronicle/me',
      query(filter, 'entityType', 'entityId', 'from', 'to', 'limit', 'offset'),
    ),
    'GET',
  );
