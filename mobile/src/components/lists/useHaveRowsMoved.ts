import { useEffect, useState } from 'react';

const AIMING_MS = 300;

/**
 * True for a moment after rows have come, gone or changed places: a finger that was aimed before
 * would hit the neighbour. For controls that act at once, or ask without a name.
 */
export function useHaveRowsMoved(rows: readonly { id: string }[]) {
  const order = rows.map(({ id }) => id).join();
  const [seen, setSeen] = useState(order);
  useEffect(() => {
    if (seen === order) return;
    const timer = setTimeout(() => setSeen(order), AIMING_MS);
    return () => clearTimeout(timer);
  }, [seen, order]);
  // Nobody aims at a list that has just loaded.
  return seen !== '' && seen !== order;
}
