/** Refetch this after marking notices read, so that the header's badge updates at once. */
export const BELL_NEWS_KEY = ['bell', 'news'] as const;
