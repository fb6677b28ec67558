import { useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, type View } from 'react-native';
import { isRecord } from '@/format/looseValues';
import { afterRender } from '@/lib/afterRender';
import { noteRowsMoved } from '@/lib/doubleTap';
import { watchResponses } from '@/lib/watchResponses';
import { createSessionStore } from '@/session/sessionStore';

/** How long a finger is aimed before it taps. */
export const AIMING_MS = 300;

type Row = {
  look: () => string | undefined;
  /** Its look when the finger was aimed; empty for a row that has come since. */
  before?: string;
  rest: (rests: boolean) => void;
};

const rows = new Set<Row>();
let timer: ReturnType<typeof setTimeout> | undefined;
const useMoving = createSessionStore(() => ({ isMoving: false }));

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
  if (before === undefined || before === order || !query.isActive()) return;
  noteRowsMoved();
  clearTimeout(timer);
  useMoving.setState({ isMoving: true });
  for (const row of rows) {
    row.before ??= row.look();
    row.rest(true);
  }
  timer = afterRender(() => {
    for (const row of rows) if (row.before && row.before === row.look()) row.rest(false);
    timer = setTimeout(() => {
      useMoving.setState({ isMoving: false });
      for (const row of rows) {
        row.before = undefined;
        row.rest(false);
      }
    }, AIMING_MS);
  });
});

// Both the phone's views and a browser's have these.
type Measurable = Partial<{ getBoundingClientRect(): { top: number }; textContent: string }>;

/** Where it lies and what it says. */
function lookOf(view: Measurable | null) {
  const place = view?.getBoundingClientRect?.();
  return place && `${place.top} ${view?.textContent}`;
}

/**
 * For a row, or a control that acts at once: the ref and a style for its view, which takes no tap for a
 * moment after it has moved or changed with a list. A finger had aimed at what was there before. It isn't
 * disabled, because that would flicker. The view must not be collapsable: Android would mount its
 * content again, also under a finger.
 */
export function useRestAfterMove(matters = true) {
  const view = useRef<View>(null);
  const [rests, setRests] = useState(false);
  useLayoutEffect(() => {
    if (!matters) return;
    const { isMoving } = useMoving.getState();
    const row: Row = {
      look: () => lookOf(view.current),
      before: isMoving ? '' : undefined,
      rest: setRests,
    };
    rows.add(row);
    setRests(isMoving);
    return () => void rows.delete(row);
  }, [matters]);
  return [view, matters && rests && styles.resting] as const;
}

const styles = StyleSheet.create({ resting: { pointerEvents: 'none' } });
