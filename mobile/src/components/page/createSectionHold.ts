import type { ListHandle } from '@/components/lists/listProps';

/** A list of the page by its key, or all that lies below the lists. */
type Section = string | typeof BELOW;
const BELOW = Symbol('below the lists');

/** A row of the page. */
type Entry = { kind: string; list: { key: string } };

/** How long after the last scroll event the page has come to rest. */
const AT_REST_MS = 150;

type Options = {
  list: () => Pick<ListHandle, 'topOf'> | null;
  scrollTo: (offset: number) => void;
};

export type SectionHold = ReturnType<typeof createSectionHold>;

/**
 * Keeps the section that the user last touched at its place on the screen while the lists above it
 * load, grow or empty: a field must not move away from somebody who is typing. What changes inside
 * the section moves as usual.
 */
export function createSectionHold({ list, scrollTo }: Options) {
  let entries: readonly Entry[] = [];
  let offset = 0;
  /** The height on the screen at which the user is, from the top of the page's frame. */
  let spot: number | null = null;
  let held: { section: Section; screenTop: number } | null = null;
  let scrolling: ReturnType<typeof setTimeout> | null = null;

  const topOfRow = (row: number) => list()?.topOf(row) ?? null;

  function sectionAt(y: number): Section | null {
    const end = topOfRow(entries.length);
    if (end !== null && y >= end) return BELOW;
    // Rows that are not mounted are far from the screen.
    return entries.findLast((_, row) => (topOfRow(row) ?? y + 1) <= y)?.list.key ?? null;
  }

  function topOf(section: Section): number | null {
    if (section === BELOW) return topOfRow(entries.length);
    // A sticky row is where the screen begins, not where its section does.
    const row = entries.findIndex(({ kind, list }) => kind !== 'sticky' && list.key === section);
    return row < 0 ? null : topOfRow(row);
  }

  /** How far the page has to be scrolled for the held section to be at its place. */
  function wantedOffset() {
    const top = held && topOf(held.section);
    return held && top !== null ? top - held.screenTop : null;
  }

  function putBack() {
    const wanted = wantedOffset();
    if (wanted !== null && Math.abs(wanted - offset) >= 1) scrollTo(wanted);
  }

  function hold() {
    scrolling = null;
    const section = spot === null ? null : sectionAt(offset + spot);
    const top = section === null ? null : topOf(section);
    held = section !== null && top !== null ? { section, screenTop: top - offset } : null;
  }

  function holdOnceAtRest() {
    held = null;
    if (scrolling) clearTimeout(scrolling);
    scrolling = setTimeout(hold, AT_REST_MS);
  }

  return {
    touched(at: number) {
      spot = at;
      hold();
    },
    /** Brings a list to the top, where it also stays while the lists above it load. */
    reveal(listKey: string) {
      if (scrolling) clearTimeout(scrolling);
      held = { section: listKey, screenTop: 0 };
      putBack();
    },
    /** The page has been scrolled there by code, and what is at this height is what counts now. */
    revealed(at: number) {
      spot = at;
      holdOnceAtRest();
    },
    /** `maxOffset` is as far as the page can scroll: a correction may have to stop there. */
    scrolled(to: number, maxOffset: number) {
      const wanted = wantedOffset();
      const isOwn = wanted !== null && Math.abs(to - Math.max(0, Math.min(wanted, maxOffset))) < 2;
      // Not by the user either: the page has become too short to stay where it was.
      const isForced = to < offset && Math.abs(to - maxOffset) < 2;
      offset = to;
      if (!isOwn && !isForced) holdOnceAtRest();
    },
    /** To be called when the rows have been laid out, before they are painted. */
    laidOut(rows: readonly Entry[]) {
      entries = rows;
      putBack();
    },
  };
}
