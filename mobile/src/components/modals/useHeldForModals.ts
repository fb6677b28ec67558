import { createContext, useState } from 'react';

/** Each `AppModal` below adds one while it is open. */
export const CountOpenModals = createContext<((change: 1 | -1) => void) | null>(null);

/**
 * For a list whose rows host modals: `held` follows the value only while none of them is open, so a
 * refetch can't unmount the row, and with it what the user has typed. The value must keep its
 * identity between renders. Provide `countModal` through `CountOpenModals` around the rows.
 */
export function useHeldForModals<Value>(value: Value) {
  const [openCount, setOpenCount] = useState(0);
  const [held, setHeld] = useState(value);
  if (openCount === 0 && held !== value) setHeld(value);
  const [countModal] = useState(() => (change: 1 | -1) => setOpenCount((count) => count + change));
  return { held, countModal };
}
