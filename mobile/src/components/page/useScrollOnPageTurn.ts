import { type RefObject, useEffect, useRef } from 'react';
import type { PageHandle } from './PageScroller';

/** The next page of a list begins in view, not where the pager was. `turned` is its number or offset. */
export function useScrollOnPageTurn(
  page: RefObject<PageHandle | null>,
  listKey: string,
  turned: number,
) {
  const shown = useRef(turned);
  useEffect(() => {
    if (shown.current !== turned) page.current?.scrollToList(listKey);
    shown.current = turned;
  }, [page, listKey, turned]);
}
