import { useEffect, useState } from 'react';
import { AIMING_MS } from './useRestAfterMove';

/** Like `useRestAfterMove`, for choices that are mounted together: only a change of their ids counts. */
export function useHaveChoicesMoved(choices: readonly { id: string }[]) {
  const order = choices.map(({ id }) => `${id};`).join('');
  const [seen, setSeen] = useState({ order, haveMoved: false });
  // Nobody aims at what has just loaded.
  if (seen.order !== order) setSeen({ order, haveMoved: seen.order !== '' });
  useEffect(() => {
    if (!seen.haveMoved) return;
    const rest = setTimeout(() => setSeen({ ...seen, haveMoved: false }), AIMING_MS);
    return () => clearTimeout(rest);
  }, [seen]);
  return seen.haveMoved;
}
