import { ApiRequestError } from '@/lib/apiClient';
import { plainTextBody } from '@/lib/errorTexts';

/** The backend refuses stock changes in plain text; every other failure shows the fallback. */
export const apiErrMsg = (error: unknown, fallback: string) =>
  error instanceof ApiRequestError ? plainTextBody(fallback, 400)(error) : fallback;

/** `apiErrMsg` as the `errorText` of an action. */
export const refusalOr = (fallback: string) => (error: unknown) => apiErrMsg(error, fallback);
