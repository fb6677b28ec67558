// `npm test -- work`: see ../bench/README.md.
import { join } from 'node:path';
import { androidBundleIn, buildAndroidBundle, READABLE } from '../../scripts/androidBundle.mjs';
import { run } from '../../scripts/processes.mjs';
import { buildEmptyApp } from '../bench/emptyApp.ts';
import { figures } from './figures.ts';

type Counted = Record<string, number>;

async function measure(bundle: string, kind: string): Promise<Counted> {
  const script = join(import.meta.dirname, 'measure.ts');
  const { ok, output } = await run([process.execPath, '--import', 'tsx', script, bundle, kind], {
    minutes: 5,
  });
  if (!ok) throw new Error(output);
  return JSON.parse(output);
}

/** Prints the table; true when nothing takes more than it may. */
export async function countWork() {
  const app = await buildAndroidBundle();
  const emptyApp = androidBundleIn(await buildEmptyApp('android', READABLE));
  const [inDemo, inLarge, empty] = await Promise.all([
    measure(app, 'app'),
    measure(app, 'large'),
    measure(emptyApp, 'empty'),
  ]);
  const counted = { ...inLarge, ...inDemo };
  console.log(`${'Work, beside an empty app'.padEnd(34)}  times  at most`);
  let isWithin = true;
  for (const { name, title, empty: counterpart, most } of figures) {
    const times = (counted[name] ?? Number.NaN) / (empty[counterpart] ?? Number.NaN);
    const isOver = !(times <= most);
    if (isOver) isWithin = false;
    const cells = [title.padEnd(34), times.toFixed(2).padStart(5), String(most).padStart(7)];
    console.log(cells.join('  ') + (isOver ? '  over' : ''));
  }
  return isWithin;
}

if (import.meta.filename === process.argv[1]) process.exit((await countWork()) ? 0 : 1);
