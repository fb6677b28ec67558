import { useImperativeHandle, useRef, useState } from 'react';
import type { LayoutRectangle } from 'react-native';
import { fittedRows, followRows, type RowRange, RowSizes } from './rowRange';

/** Mounted at first: about as many as show under a page's header, or side by side. */
const FIRST_ROWS = 6;
const FIRST_COLUMNS = 3;
/** What is left below the screen when the next rows are due, as a share of its height. */
const END_SHARE = 0.3;

type Options = {
  count: number;
  keyAt: (row: number) => string;
  horizontal: boolean;
  reserve: number;
  onEndReached?: () => void;
  /** Where the rows begin in the content, or a mounted row. */
  placeOf: (row?: number) => number | undefined;
  scrollTo: (offset: number, animated?: boolean) => void;
};

/** Which rows of a list are mounted. It follows what `on` is told of the layout and the scrolling. */
export function useRowRange({
  count,
  keyAt,
  horizontal,
  reserve,
  onEndReached,
  placeOf,
  scrollTo,
}: Options) {
  const first = horizontal ? FIRST_COLUMNS : FIRST_ROWS;
  const [range, setRange] = useState<RowRange>({ from: 0, to: first, before: 0 });
  const [sizes] = useState(() => new RowSizes());
  const shown = fittedRows(range, count, sizes.average);
  const sizeOf = (row: number) => sizes.of(keyAt(row));
  const sizeOfRows = (from: number, to: number) => {
    let sum = 0;
    for (let row = from; row < to; row++) sum += sizeOf(row);
    return sum;
  };

  /** The part of the content that is on the screen, in points along the list. */
  const screen = useRef({ offset: 0, length: 0 });
  const wanted = useRef<{ row: number; animated?: boolean }>(null);
  const isEndReported = useRef(false);

  const follow = () => {
    const { offset, length } = screen.current;
    // A list that is hidden has no length.
    if (length === 0) return;
    if (wanted.current) {
      const { row, animated } = wanted.current;
      if (row < count && (row < shown.from || row >= shown.to)) {
        const before = sizeOfRows(0, row);
        // The last rows stop short of the top. Those above them would push them away if they came later.
        const near = { start: before - length, end: before + length };
        const only = { from: row, to: row + 1, before, isGuessed: true };
        // The layout of the new rows calls again.
        setRange(followRows(only, count, sizeOf, near, reserve));
        return;
      }
      wanted.current = null;
      // A refetch may have made the list shorter since.
      const rowStart = row < count ? placeOf(row) : undefined;
      if (rowStart !== undefined) {
        scrollTo(rowStart, animated);
        return;
      }
    }
    const start = placeOf() ?? 0;
    const seen = { start: offset - start, end: offset - start + length };
    const next = followRows(shown, count, sizeOf, seen, reserve);
    // The range of a list that has become shorter would be back when it grows again.
    const isOutdated = count > 0 && range.from >= count;
    if (next !== shown || isOutdated) setRange(next);

    const left = next.before + sizeOfRows(next.from, Math.min(next.to, count)) - seen.end;
    const isNearEnd = next.to >= count && left < END_SHARE * length;
    if (isNearEnd && !isEndReported.current) onEndReached?.();
    isEndReported.current = isNearEnd;
  };
  const latestFollow = useRef(follow);
  useImperativeHandle(latestFollow, () => follow);

  const [on] = useState(() => {
    let timer: ReturnType<typeof setTimeout>;
    // The layout events of one commit arrive one after the other.
    const followSoon = () => {
      clearTimeout(timer);
      timer = setTimeout(() => latestFollow.current?.(), 0);
    };
    const lengthOf = ({ width, height }: LayoutRectangle) => (horizontal ? width : height);
    return {
      followSoon,
      scroll({ x, y }: { x: number; y: number }) {
        screen.current.offset = horizontal ? x : y;
        latestFollow.current?.();
      },
      frame(layout: LayoutRectangle) {
        screen.current.length = lengthOf(layout);
        followSoon();
      },
      row(key: string, layout: LayoutRectangle) {
        sizes.note(key, lengthOf(layout));
        followSoon();
      },
    };
  });

  const scrollToRow = (row: number, animated?: boolean) => {
    wanted.current = { row, animated };
    on.followSoon();
  };

  return { shown, sizeOf, average: sizes.average, on, scrollToRow };
}
