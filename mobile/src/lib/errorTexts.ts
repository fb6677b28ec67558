import { extractErrorMessage } from '@/toast';
import { ApiRequestError } from './apiClient';

// Rules for the `errorText` option of `useAction`.

/** The error's own message; for a refused request that is its status, method and URL. */
export const ownMessage = (error: unknown) =>
  (error instanceof Error && error.message) || String(error);

/** The options of an action whose failure is the alert "Ошибка" with that message. */
export const AS_ALERT = { report: 'alert', errorText: ownMessage } as const;

/** For the areas of the backend that refuse in plain text; any other body gives the fallback. */
export const plainTextBody =
  (fallback: string, maxLength = Number.POSITIVE_INFINITY) =>
  (error: unknown) => {
    if (!(error instanceof ApiRequestError)) return extractErrorMessage(error, fallback);
    return (typeof error.body === 'string' && error.body.trim().slice(0, maxLength)) || fallback;
  };
