/** The name of a chosen record, or its id while the list lacks it. */
export const nameIn = <Id extends string | null>(
  records: readonly { id: string; name?: string | null }[],
  id: Id,
): string | Id => records.find((record) => record.id === id)?.name || id;
