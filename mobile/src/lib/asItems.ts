/** Some lists come bare and some under `items`; anything else counts as an empty list. */
export function asItems<T>(response: T[] | { items?: T[] | null } | null | undefined): T[] {
  if (Array.isArray(response)) return response;
  const items = response && typeof response === 'object' ? response.items : undefined;
  return Array.isArray(items) ? items : [];
}
