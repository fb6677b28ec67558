/** The mounted rows, up to but without `to`, which may lie beyond the last one. */
export type RowRange = {
  from: number;
  to: number;
  /** The room left free for the rows before them. */
  before: number;
  /** That room is a guess: the list has jumped over rows that were never mounted. */
  isGuessed?: boolean;
};

/** The part of the rows' area that is on the screen. */
type Seen = { start: number; end: number };

/** So many rows more than there were may appear at the end without a second render. */
const SPARE = 8;

/**
 * The rows to mount while a list is scrolled: those on the screen, and as many as fit `reserve` on
 * either side. Each change costs a render, so the range stays until half of a reserve is used up.
 */
export function followRows(
  range: RowRange,
  count: number,
  sizeOf: (index: number) => number,
  seen: Seen,
  reserve: number,
): RowRange {
  let { from, to, before: start } = range;
  let end = start;
  for (let index = from; index < to; index++) end += sizeOf(index);
  const hasBefore = from === 0 || start <= seen.start - reserve / 2;
  const hasAfter = to >= count || end >= seen.end + reserve / 2;
  if (hasBefore && hasAfter) {
    // Held in place, the rows at the top would hide a new first one.
    const isAtTop = from === 0 && seen.start <= 0;
    return range.isGuessed && isAtTop ? { ...range, isGuessed: false } : range;
  }

  const [first, last] = [seen.start - reserve, seen.end + reserve];
  while (to < count && end < last) end += sizeOf(to++);
  while (from > 0 && start > first) start -= sizeOf(--from);
  while (from < to - 1 && start + sizeOf(from) < first) start += sizeOf(from++);
  while (to > from + 1 && end - sizeOf(to - 1) > last) end -= sizeOf(--to);
  return {
    from,
    to: to < count ? to : count + SPARE,
    // Rows above that are larger than guessed would make it negative, and the first ones unreachable.
    before: from > 0 ? Math.max(0, start) : 0,
    isGuessed: range.isGuessed && range.from > 0,
  };
}

/** The range in a list that has become shorter. */
export function fittedRows(range: RowRange, count: number, average: number): RowRange {
  if (range.to <= count) return range;
  if (range.from < count) return { ...range, to: count };
  const from = Math.max(0, count - (range.to - range.from));
  return { from, to: count, before: from * average };
}

/** A mounted row, or the room for rows that are not. */
type Piece = { row: number } | { gap: number };

/** What the list renders: the range, and on both sides of it the rows that are always mounted. */
export function piecesOf(
  { from, to, before }: RowRange,
  count: number,
  always: readonly number[],
  sizeOf: (index: number) => number,
  average: number,
): Piece[] {
  const pieces: Piece[] = [];
  let next = 0;
  let rest = before;
  for (const row of always) {
    if (row >= from) break;
    let gap = 0;
    for (; next < row; next++) gap += sizeOf(next);
    pieces.push({ gap }, { row });
    rest -= gap + sizeOf(next++);
  }
  pieces.push({ gap: Math.max(0, rest) });
  for (next = from; next < to; next++) pieces.push({ row: next });
  for (const row of always) {
    if (row < to) continue;
    pieces.push({ gap: (row - next) * average }, { row });
    next = row + 1;
  }
  pieces.push({ gap: (count - next) * average });
  return pieces;
}

const GUESS = 80;

/** The sizes that rows had when they were last mounted. */
export class RowSizes {
  private readonly sizes = new Map<string, number>();
  private total = 0;

  get average() {
    return this.sizes.size > 0 ? this.total / this.sizes.size : GUESS;
  }

  note(key: string, size: number) {
    this.total += size - (this.sizes.get(key) ?? 0);
    this.sizes.set(key, size);
  }

  of = (key: string) => this.sizes.get(key) ?? this.average;
}
