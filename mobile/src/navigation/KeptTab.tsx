import { createContext, type ReactNode, useLayoutEffect, useRef, useState } from 'react';

export type KeptValues = Map<string, unknown>;

export const KeptTabContext = createContext<{ values: KeptValues; isLeft: () => boolean } | null>(
  null,
);

/**
 * One tab of a card, keyed by the tab. What its sections hold in `useKeptState` goes into the card's
 * `values` when the tab is left, and is back with the tab.
 */
export function KeptTab({ values, children }: { values: KeptValues; children: ReactNode }) {
  const isLeft = useRef(false);
  // A layout effect, because its cleanup runs before those of the sections' plain effects.
  useLayoutEffect(() => {
    isLeft.current = false;
    return () => {
      isLeft.current = true;
    };
  }, []);
  const [tab] = useState(() => ({ values, isLeft: () => isLeft.current }));
  return <KeptTabContext value={tab}>{children}</KeptTabContext>;
}
