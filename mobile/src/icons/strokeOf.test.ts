import { type IconData, strokeOf } from './strokeOf';

test.each([
  ['path', { d: 'm1 2 3 4' }, 'M0 0m1 2 3 4'],
  ['line', { x1: '1', y1: '2', x2: '3', y2: '4' }, 'M1 2L3 4'],
  ['polyline', { points: '1 2 3 4 5 6' }, 'M1 2 3 4 5 6'],
  ['circle', { cx: '5', cy: '6', r: '2' }, 'M3 6a2 2 0 1 0 4 0a2 2 0 1 0 -4 0z'],
  [
    'rect',
    { x: '1', y: '2', width: '10', height: '8', rx: '1' },
    'M2 2h8a1 1 0 0 1 1 1v6a1 1 0 0 1 -1 1h-8a1 1 0 0 1 -1 -1v-6a1 1 0 0 1 1 -1z',
  ],
] as [string, Record<string, string>, string][])(
  'a %s becomes a part of the stroke',
  (...shape) => {
    const [tag, attributes, stroke] = shape;
    const icon: IconData = {
      name: '',
      size: 24,
      node: [
        [tag, attributes],
        ['path', { d: 'M0 0h1' }],
      ],
    };
    expect(strokeOf(icon)).toBe(`${stroke}M0 0M0 0h1`);
  },
);
