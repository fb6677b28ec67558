import { useEffect, useState } from 'react';
import { isRecord } from '@/format/looseValues';
import { afterRender } from '@/lib/afterRender';
import { noteRowsMoved } from '@/lib/doubleTap';
import { watchResponses } from '@/lib/watchResponses';
import { createSessionStore } from '@/session/sessionStore';

const AIMING_MS = 300;

const useMoved = createSessionStore(() => ({ haveMoved: false }));
let timer: ReturnType<typeof setTimeout> | undefined;

/** Where the rows lie in all lists of a response. The status decides which controls a row has. */
function orderOf(data: unknown): string {
  if (Array.isArray(data)) {
    return data
      .map((row) => (isRecord(row) && row.id ? `${row.id}:${row.status};` : orderOf(row)))
      .join('');
  }
  return isRecord(data) ? Object.values(data).map(orderOf).join('') : '';
}

watchResponses(orderOf, (query, order, before) => {
  // Nobody aims at a list that has just loaded, or is out of sight.
  if (!before || before === order || !query.isActive()) return;
  noteRowsMoved();
  clearTimeout(timer);
  useMoved.setState({ haveMoved: true });
  timer = afterRender(() => {
    timer = setTimeout(() => useMoved.setState({ haveMoved: false }), AIMING_MS);
  });
});

/**
 * True for a moment after rows of a list have come, gone or changed places: a finger that was aimed
 * before would hit the neighbour. For controls in rows that act at once, or ask without a name.
 */
export const useHaveRowsMoved = (matters = true) =>
  useMoved(({ haveMoved }) => haveMoved && matters);

/** The same for choices that are mounted together: here only a change of their own ids counts. */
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
