export const nameById = (records: readonly { id: string; name: string }[]) =>
  new Map(records.map(({ id, name }) => [id, name]));
