import { useEffect, useRef } from 'react';
import type { ScrollView } from 'react-native';
import type { ListHandle } from '@/components/lists/listProps';

/** Time for the chips to be laid out. */
const LAYOUT_MS = 80;
/** The end of the chip before stays in view, to show that the row goes on. */
const LEAD = 40;

/** Scrolls a row to the chip at `index` (none if negative), unless the user has just tapped it. */
export function useRevealChip(index: number) {
  const scrollView = useRef<ScrollView>(null);
  const list = useRef<ListHandle>(null);
  const offsets = useRef<number[]>([]);
  const tapped = useRef(-1);
  useEffect(() => {
    const wasTapped = tapped.current === index;
    tapped.current = -1;
    if (index < 0 || wasTapped) return;
    const timer = setTimeout(() => {
      const x = Math.max(0, (offsets.current[index] ?? 0) - LEAD);
      scrollView.current?.scrollTo({ x, animated: false });
      list.current?.scrollToIndex({ index, animated: false });
    }, LAYOUT_MS);
    return () => clearTimeout(timer);
  }, [index]);
  const noteTap = (at: number) => {
    tapped.current = at;
  };
  const noteOffset = (at: number, x: number) => {
    offsets.current[at] = x;
  };
  return { scrollView, list, noteTap, noteOffset };
}
