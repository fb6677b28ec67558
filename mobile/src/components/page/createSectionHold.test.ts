import { createSectionHold } from './createSectionHold';

beforeEach(() => {
  jest.useFakeTimers();
});
afterEach(() => {
  jest.useRealTimers();
});

const ROW = 100;
const HEADER = 50;
const SCREEN = 400;

/** A page of two lists under a header, and a form below them. */
function page(products: number, counts: number) {
  const state = { products, counts, offset: 0 };
  const rowCount = () => state.products + state.counts;
  const maxOffset = () => Math.max(0, HEADER + rowCount() * ROW + 300 - SCREEN);
  const scrollTo = (offset: number) => {
    const reached = Math.max(0, Math.min(offset, maxOffset()));
    if (reached === state.offset) return;
    state.offset = reached;
    hold.scrolled(reached, maxOffset());
  };
  const hold = createSectionHold({
    topOfRow: (row) => HEADER + row * ROW,
    scrollTo,
  });
  const layOut = () =>
    hold.laidOut(
      Array.from({ length: rowCount() }, (_, row) => ({
        kind: 'row',
        list: { key: row < state.products ? 'products' : 'counts' },
      })),
    );
  layOut();
  const change = (rows: Partial<typeof state>) => {
    Object.assign(state, rows);
    scrollTo(state.offset);
    layOut();
  };
  const userScrollsTo = (offset: number) => {
    scrollTo(offset);
    jest.advanceTimersByTime(200);
  };
  return { state, hold, change, userScrollsTo };
}

test('the touched list keeps its place while the one above it empties and fills again', () => {
  const { state, hold, change, userScrollsTo } = page(20, 5);
  userScrollsTo(1950);
  hold.touched(200);
  change({ products: 0 });
  // Nothing above it is left that could keep it as low on the screen.
  expect(state.offset).toBe(0);
  change({ products: 8 });
  expect(state.offset).toBe(750);
  change({ counts: 9 });
  expect(state.offset).toBe(750);
});

test('so does what lies below the lists, until the user goes elsewhere', () => {
  const { state, hold, change, userScrollsTo } = page(1, 1);
  hold.touched(300);
  change({ products: 11 });
  expect(state.offset).toBe(1000);
  userScrollsTo(0);
  change({ products: 20 });
  expect(state.offset).toBe(0);
  hold.touched(20);
  change({ products: 5 });
  expect(state.offset).toBe(0);
});

test('a list that a link leads to stays at the top while the one above it loads', () => {
  const { state, hold, change } = page(1, 2);
  hold.reveal('counts');
  // The page is too short for it yet.
  expect(state.offset).toBe(150);
  change({ products: 11 });
  expect(state.offset).toBe(HEADER + 11 * ROW);
});

test('a bar that appears above the rows and sticks to the top moves none of them', () => {
  const scrollTo = jest.fn();
  let hasBar = false;
  const topOfRow = (row: number) => (hasBar && row === 0 ? 1000 : HEADER + row * ROW);
  const hold = createSectionHold({ topOfRow, scrollTo });
  const rows = Array.from({ length: 30 }, () => ({ kind: 'row', list: { key: 'tasks' } }));
  hold.laidOut(rows);
  hold.scrolled(1000, 3000);
  hold.touched(200);
  hasBar = true;
  hold.laidOut([{ kind: 'sticky', list: { key: 'tasks' } }, ...rows]);
  expect(scrollTo).toHaveBeenCalledWith(1000 + ROW);
});
