import { queryOptions } from '@tanstack/react-query';
import { type ChronicleEvent, fetchChronicle, fetchChronicleMe } from '@/api/chronicleApi';
import { fetchUserInAppNotifications, type InAppNotification } from '@/api/inAppNotificationsApi';
import { BELL_NEWS_KEY } from '@/data/bellKeys';
import { ApiRequestError } from '@/lib/apiClient';
import { asItems } from '@/lib/asItems';
import { ensureBellChronicleLastReadInitialized } from './headerBellReadState';

const EVENTS = { limit: 120, offset: 0 };

/** One of the two sources; when it fails, the other one still shows. */
type Source<T> = { items: T[]; error: string | null };
export type News = { notices: Source<InAppNotification>; events: Source<ChronicleEvent> };

export const NO_NEWS: News = {
  notices: { items: [], error: null },
  events: { items: [], error: null },
};

/** After a failure what was loaded before stays, or the badge would tell of nothing new. */
async function read<T>(
  label: string,
  response: Promise<T[] | { items?: T[] | null }>,
  before: Source<T> | undefined,
): Promise<Source<T>> {
  try {
    return { items: asItems(await response), error: null };
  } catch (error) {
    return { items: before?.items ?? [], error: `${label}: ${reasonOf(error)}` };
  }
}

function reasonOf(error: unknown): string {
  if (!(error instanceof ApiRequestError)) return 'не удалось загрузить';
  const { status, method, url, body } = error;
  const text = typeof body === 'string' ? body : body ? JSON.stringify(body) : '';
  return `${status} ${method} ${url}${text.trim() ? `; body: ${text}` : ''}`;
}

export const fetchNotices = () => fetchUserInAppNotifications(50);

// The keys hold the company and user, so a late response for the former ones is never shown.
export const bellQueries = {
  lastReadAt: (companyId: string, userId: string) =>
    queryOptions({
      queryKey: ['bell', 'lastReadAt', companyId, userId],
      queryFn: () => ensureBellChronicleLastReadInitialized(companyId, userId),
      staleTime: Number.POSITIVE_INFINITY,
    }),

  news: (companyId: string, userId: string, seesCompany: boolean) =>
    queryOptions({
      queryKey: [...BELL_NEWS_KEY, companyId, userId, seesCompany],
      queryFn: async ({ client, queryKey }): Promise<News> => {
        const before = client.getQueryData<News>(queryKey);
        const [notices, events] = await Promise.all([
          read('Напоминания', fetchNotices(), before?.notices),
          read(
            'Хроника',
            (seesCompany ? fetchChronicle : fetchChronicleMe)(EVENTS),
            before?.events,
          ),
        ]);
        return { notices, events };
      },
      staleTime: 0,
    }),
};
