import { fittedRows, followRows, piecesOf, type RowRange, RowSizes } from './rowRange';

const SCREEN = 800;
const RESERVE = 500;
const COUNT = 300;
const sizeOf = (row: number) => 40 + ((row * 37) % 160);
const startOf = (row: number) => {
  let start = 0;
  for (let above = 0; above < row; above++) start += sizeOf(above);
  return start;
};
const follow = (range: RowRange, offset: number) =>
  followRows(range, COUNT, sizeOf, { start: offset, end: offset + SCREEN }, RESERVE);
const FIRST = { from: 0, to: 8, before: 0 };

test.each([
  ['slowly', 30],
  ['fast', 700],
  ['in leaps', 9000],
])('scrolled %s down and up, the screen is always full and no row moves', (_, step) => {
  const end = startOf(COUNT) - SCREEN;
  const down = Array.from({ length: Math.ceil(end / step) }, (_, index) => index * step);
  let range: RowRange = FIRST;
  let renders = 0;
  for (const offset of [...down, end, ...down.reverse()]) {
    const next = follow(range, offset);
    if (next !== range) renders++;
    range = next;
    expect(range.before).toBe(startOf(range.from));
    expect(range.before).toBeLessThanOrEqual(offset);
    expect(startOf(Math.min(range.to, COUNT))).toBeGreaterThanOrEqual(offset + SCREEN);
    expect(Math.min(range.to, COUNT) - range.from).toBeLessThan(25);
  }
  // A render for every half of a reserve, not for every event.
  expect(renders).toBeLessThanOrEqual((2 * end) / (RESERVE / 2));
});

test('the first rows can be reached when there was too little room for them', () => {
  let range: RowRange = { from: 30, to: 40, before: 100, isGuessed: true };
  for (let step = 0; step < 10; step++) range = follow(range, 0);
  expect(range.from).toBe(0);
});

test('rows on the screen stay in their place also when the first ones come into view', () => {
  const guessed = { from: 5, to: 20, before: 700, isGuessed: true };
  const first = follow(guessed, 500);
  expect(first).toMatchObject({ from: 0, isGuessed: true });
  expect(follow(first, 9000).isGuessed).toBe(false);
});

test('at the top no row is held in place, so a new first one shows', () => {
  const first = { from: 0, to: 20, before: 0, isGuessed: true };
  expect(follow(first, 100).isGuessed).toBe(true);
  expect(follow(first, 0).isGuessed).toBe(false);
});

test('a list that has become shorter shows its last rows', () => {
  const range = follow(FIRST, startOf(200));
  const shown = fittedRows(range, 20, 100);
  expect(shown.to).toBe(20);
  expect(shown.from).toBeLessThan(20);
  expect(shown.before).toBe(shown.from * 100);
  expect(fittedRows(range, 0, 100)).toEqual({ from: 0, to: 0, before: 0 });
});

test('rows that are always mounted keep their place on both sides of the others', () => {
  const range = { from: 100, to: 110, before: startOf(100) };
  const pieces = piecesOf(range, COUNT, [0, 50, 105, 200], sizeOf, 100);
  expect(pieces.flatMap((piece) => ('row' in piece ? [piece.row] : []))).toEqual([
    ...[0, 50, 100, 101, 102, 103, 104, 105, 106, 107, 108, 109, 200],
  ]);
  const place = pieces.findIndex((piece) => 'row' in piece && piece.row === 100);
  const above = pieces.slice(0, place).map((one) => ('row' in one ? sizeOf(one.row) : one.gap));
  expect(above.reduce((sum, size) => sum + size)).toBe(startOf(100));
});

test('a row that was never mounted is taken to be as high as the others', () => {
  const sizes = new RowSizes();
  sizes.note('a', 100);
  sizes.note('b', 60);
  sizes.note('b', 40);
  expect([sizes.of('b'), sizes.of('c')]).toEqual([40, 70]);
});
