import { ApiRequestError } from './apiClient';

/** Tells a record that was deleted from one that could not be fetched. */
export const isNotFound = (error: unknown) =>
  error instanceof ApiRequestError && error.status === 404;
