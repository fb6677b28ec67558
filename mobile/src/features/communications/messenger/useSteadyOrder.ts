import { useState } from 'react';

/**
 * The rows in the order in which they were first shown, new ones last. A client's message may move
 * its chat to the top, and a finger aimed at another one would bind it or write to it.
 */
export function useSteadyOrder<Row extends { id: string }>(rows: readonly Row[]) {
  const [shown, setShown] = useState<readonly string[]>([]);
  const added = rows.filter(({ id }) => !shown.includes(id));
  if (added.length > 0) setShown([...shown, ...added.map(({ id }) => id)]);
  return [...rows].sort((a, b) => shown.indexOf(a.id) - shown.indexOf(b.id));
}
