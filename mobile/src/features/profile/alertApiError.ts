import { refusalReason } from '@/lib/errorTexts';

/** Options of `useAction`: an alert with this text and the server's reason. */
export const alertApiError = (fallback: string) =>
  ({
    report: 'alert',
    errorText: (error: unknown) => [fallback, refusalReason(error)].filter(Boolean).join('\n'),
  }) as const;
