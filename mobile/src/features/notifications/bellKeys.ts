/** For whoever has marked notices read: the badge of the header follows at once. */
export const BELL_NEWS_KEY = ['bell', 'news'] as const;
