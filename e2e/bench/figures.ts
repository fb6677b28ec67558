import {
  MOBILE_MENU_EXCLUDED_ROUTE_KEYS,
  moduleRoutes,
} from '../../mobile/src/navigation/moduleRoutes.ts';

/** A row of the table, with its budget and its counterpart in the empty app. */
type Figure = {
  name: string;
  title: string;
  unit: string;
  /** The empty app's figure, when it has another name. */
  empty?: string;
  most?: number;
  /** Budgets as ratios to the empty app's figure. */
  mostTimes?: number;
  leastTimes?: number;
  digits?: number;
};

const SWITCH = { unit: 'ms', mostTimes: 5, empty: 'switch' };
const SWITCH_AGAIN = { unit: 'ms', mostTimes: 5, empty: 'switch again' };

/** A new module is measured without a change here. The dashboard is open from the start. */
export const menuModules = moduleRoutes.filter(
  ({ key }) => key !== 'dashboard' && !MOBILE_MENU_EXCLUDED_ROUTE_KEYS.has(key),
);

export const figures: Figure[] = [
  { name: 'start', title: 'Start to the dashboard', unit: 'ms' },
  { name: 'to money', title: 'To the money module, first time', ...SWITCH },
  { name: 'to money again', title: 'To the money module again', ...SWITCH_AGAIN },
  { name: 'to tasks', title: 'To the tasks module, first time', ...SWITCH },
  { name: 'to tasks again', title: 'To the tasks module again', ...SWITCH_AGAIN },
  { name: 'open a record', title: 'Open a task', unit: 'ms', mostTimes: 6 },
  { name: 'keystroke', title: 'Keystroke to paint', unit: 'ms', mostTimes: 2.5 },
  { name: 'scroll', title: 'Frames a second while scrolling', unit: '', leastTimes: 0.85 },
  { name: 'no rows yet', title: 'of them where rows were missing', unit: '%', digits: 1 },
  { name: 'first JavaScript', title: 'JavaScript to load first', unit: 'kB' },
  // Compiled code still grows a little; what a module would leave behind is larger.
  { name: 'memory', title: 'Memory gained in a third round', unit: 'MB', most: 2, digits: 1 },
  ...menuModules.flatMap(({ key }) => [
    { name: `open ${key}`, title: `Open ${key} from the menu`, ...SWITCH },
    { name: `views ${key}`, title: '  views mounted', unit: '', most: 1500 },
  ]),
];

export type Samples = Map<string, number[]>;

/** The value that so many of all samples don't exceed; the plain middle of an even number. */
function quantile(samples: readonly number[], share: number) {
  const sorted = [...samples].sort((a, b) => a - b);
  const place = (sorted.length - 1) * share;
  const [low = 0, high = low] = [sorted[Math.floor(place)], sorted[Math.ceil(place)]];
  return low + (high - low) * (place % 1);
}

export function printTable(app: Samples, empty: Samples) {
  const head = ['', 'median', '90 %', 'budget', '', 'empty: median', '90 %'];
  const rows = figures.flatMap((figure) => {
    const ours = app.get(figure.name);
    if (!ours?.length) return [];
    const others = empty.get(figure.empty ?? figure.name) ?? [];
    const text = (value: number) => `${value.toFixed(figure.digits ?? 0)} ${figure.unit}`.trim();
    // Of frames, the worst runs are those with the fewest.
    const worst = figure.leastTimes === undefined ? 0.9 : 0.1;
    const pair = (samples: readonly number[]) =>
      samples.length ? [text(quantile(samples, 0.5)), text(quantile(samples, worst))] : ['', ''];
    const timesEmpty = (ratio?: number) =>
      ratio && others.length ? quantile(others, 0.5) * ratio : undefined;
    const most = figure.most ?? timesEmpty(figure.mostTimes);
    const least = timesEmpty(figure.leastTimes);
    const median = quantile(ours, 0.5);
    const isOver = median > (most ?? Infinity) || median < (least ?? -Infinity);
    const limit = most ?? least;
    const budget = limit === undefined ? '' : `${least ? '≥' : '≤'} ${text(limit)}`;
    return [[figure.title, ...pair(ours), budget, isOver ? 'over' : '', ...pair(others)]];
  });
  const widths = head.map((_, column) =>
    Math.max(...[head, ...rows].map((row) => row[column]?.length ?? 0)),
  );
  for (const row of [head, ...rows]) {
    const cells = row.map((cell, column) =>
      column === 0 ? cell.padEnd(widths[column] ?? 0) : cell.padStart(widths[column] ?? 0),
    );
    console.log(cells.join('  ').trimEnd());
  }
}
