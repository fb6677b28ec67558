import { layOver } from './layOver';

test.each<[string, stored: unknown, shown: unknown, edited: unknown, result: unknown]>([
  ['an untouched value stays the colleague’s', 'b', 'a', 'a', 'b'],
  ['a touched value is the user’s', 'b', 'a', 'c', 'c'],
  ['one mark is added, one of a colleague’s stays', ['a', 'x'], ['a'], ['a', 'b'], ['a', 'b', 'x']],
  ['both marks are stored by now', ['x', 'b'], [], ['b'], ['x', 'b']],
  ['one mark is taken away, also from a colleague’s list', ['a', 'x'], ['a'], [], ['x']],
  ['what a colleague took away doesn’t return', ['a'], ['a', 'b'], ['a', 'b', 'c'], ['a', 'c']],
  [
    'members of an object',
    { a: 2, b: 1, c: 1 },
    { a: 1, b: 1 },
    { a: 1, b: 2 },
    { a: 2, b: 2, c: 1 },
  ],
  [
    'rows by their id',
    [{ id: 1, a: 2, b: 1 }],
    [{ id: 1, a: 1, b: 1 }],
    [{ id: 1, a: 1, b: 2 }],
    [{ id: 1, a: 2, b: 2 }],
  ],
  ['an object where there was none', { a: 1 }, null, { b: 2 }, { a: 1, b: 2 }],
  ['rows without ids are the user’s', [{ a: 1 }, { a: 1 }], [{ a: 1 }], [{ a: 2 }], [{ a: 2 }]],
])('%s', (_, stored, shown, edited, result) => {
  expect(layOver(stored, shown, edited)).toEqual(result);
});
