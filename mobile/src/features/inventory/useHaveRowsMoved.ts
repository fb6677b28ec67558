import { useEffect, useState } from 'react';

const AIMING_MS = 300;

/**
 * True for a moment after rows have come, gone or changed places. Their delete buttons are disabled
 * then: a finger that was aimed before would delete the neighbour.
 */
export function useHaveRowsMoved(rows: readonly { id: string }[]) {
  const order = rows.map(({ id }) => id).join();
  const [known, setKnown] = useState(order);
  useEffect(() => {
    const timer = setTimeout(() => setKnown(order), AIMING_MS);
    return () => clearTimeout(timer);
  }, [order]);
  // Nobody aims at a list that has just loaded.
  return known !== '' && known !== order;
}
