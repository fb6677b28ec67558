// Members of a response or a link may come as null, or as another type than the contract names.

/** Any value as a field's text; empty when it is absent. */
export const asText = (value: unknown) => String(value ?? '');

/** A string without its outer spaces; anything else counts as empty. */
export const trimmedText = (value: unknown) => (typeof value === 'string' ? value.trim() : '');

/** A status or type as the tables of labels spell it. */
export const normalizeCode = (code: unknown) => asText(code).trim().toLowerCase();

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** The object itself; null, a list or a text in its place count as absent. */
export const plainObject = <T extends object>(value: T | null | undefined): T | undefined =>
  isRecord(value) ? value : undefined;
