import { ApiRequestError } from '@/lib/apiClient';

/** A structure or a job that has not been made yet is not a failed load. */
export function nullIfMissing(error: unknown) {
  if (error instanceof ApiRequestError && error.status === 404) return null;
  throw error;
}
