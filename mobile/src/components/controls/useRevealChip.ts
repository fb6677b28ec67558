import { useEffect, useRef } from 'react';
import type { ScrollView } from 'react-native';
import type { ListHandle } from '@/components/lists/listProps';

/** Time for the chips to be laid out. */
const LAYOUT_MS = 80;
/** The end of the chip before stays in view, to show that the row goes on. */
const LEAD = 40;

const scrollToChip = (row: ScrollView | null, x: number) =>
  row?.scrollTo({ x: Math.max(0, x - LEAD), animated: false });

/** Scrolls a row to the chip at `index` (none if negative), unless the user has just tapped it. */
export function useRevealChip(index: number) {
  const scrollView = useRef<ScrollView>(null);
  const list = useRef<ListHandle>(null);
  const offsets = useRef<number[]>([]);
  const tapped = useRef(-1);
  const awaited = useRef(-1);
  useEffect(() => {
    const wasTapped = tapped.current === index;
    tapped.current = -1;
    awaited.current = -1;
    if (index < 0 || wasTapped) return;
    const timer = setTimeout(() => {
      const x = offsets.current[index];
      // On a busy phone the chip may not be laid out yet; it is then revealed when it is.
      if (x === undefined) awaited.current = index;
      else scrollToChip(scrollView.current, x);
      list.current?.scrollToIndex({ index, animated: false });
    }, LAYOUT_MS);
    return () => clearTimeout(timer);
  }, [index]);
  const noteTap = (at: number) => {
    tapped.current = at;
  };
  const noteOffset = (at: number, x: number) => {
    offsets.current[at] = x;
    if (awaited.current !== at) return;
    awaited.current = -1;
    scrollToChip(scrollView.current, x);
  };
  return { scrollView, list, noteTap, noteOffset };
}
