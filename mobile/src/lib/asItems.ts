/** Some lists come bare and some under `items`; anything else counts as an empty list. */
export function asItems<T>(answer: T[] | { items?: T[] | null } | null | undefined): T[] {
  if (Array.isArray(answer)) return answer;
  const items = answer && typeof answer === 'object' ? answer.items : undefined;
  return Array.isArray(items) ? items : [];
}
