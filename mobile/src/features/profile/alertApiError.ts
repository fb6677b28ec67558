import { ApiRequestError } from '@/lib/apiClient';

/** Options of `useAction`: an alert with this text and the start of a plain-text refusal. */
export const alertApiError = (fallback: string) =>
  ({
    report: 'alert',
    errorText: (error: unknown) =>
      error instanceof ApiRequestError && typeof error.body === 'string' && error.body.trim()
        ? `${fallback}\n${error.body.slice(0, 400)}`
        : fallback,
  }) as const;
