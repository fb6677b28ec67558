import { reasonOr } from '@/lib/errorTexts';

/** Options of `useAction`: an alert with this text and the reason, the server's or the app's own. */
export const alertApiError = (fallback: string) =>
  ({
    report: 'alert',
    errorText: (error: unknown) => [fallback, reasonOr('')(error)].filter(Boolean).join('\n'),
  }) as const;
