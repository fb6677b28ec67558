/** Free-form members of a record may come as null, a list or text; those count as absent. */
export const plainObject = <T extends object>(value: T | null | undefined): T | undefined =>
  value && typeof value === 'object' && !Array.isArray(value) ? value : undefined;
