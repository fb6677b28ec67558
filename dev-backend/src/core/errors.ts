import type { ContentfulStatusCode } from 'hono/utils/http-status';

/** Sent as `{message, ...fields}`; the user reads `message`. */
export class ApiError extends Error {
  constructor(
    readonly status: ContentfulStatusCode,
    message: string,
    readonly fields: Record<string, unknown> = {},
  ) {
    super(message);
  }
}

export const notFound = (message = 'Запись не найдена.') => new ApiError(404, message);
export const badRequest = (message: string, fields?: Record<string, unknown>) =>
  new ApiError(400, message, fields);
export const forbidden = (message = 'Недостаточно прав.') => new ApiError(403, message);

/** The record that a request names; a missing one ends the request with 404. */
export function orNotFound<T>(record: T | null | undefined, message?: string): T {
  if (!record) throw notFound(message);
  return record;
}
