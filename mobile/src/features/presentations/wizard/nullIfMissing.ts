import { isNotFound } from '@/lib/isNotFound';

/** A structure or a job that has not been made yet is not a failed load. */
export function nullIfMissing(error: unknown) {
  if (isNotFound(error)) return null;
  throw error;
}
