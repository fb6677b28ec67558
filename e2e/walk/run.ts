// `npm test -- walk [module key…]`: see README.md.
import { availableParallelism } from 'node:os';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { moduleRoutes } from '../../mobile/src/navigation/moduleRoutes.ts';
import { buildAndroidBundle } from '../../scripts/androidBundle.mjs';
import { run } from '../../scripts/processes.mjs';

const { values: options, positionals: wanted } = parseArgs({
  allowPositionals: true,
  options: { lanes: { type: 'string' }, trace: { type: 'boolean' } },
});

const USAGE_MODES = ['full', 'money_only', 'people_focus'];

const all = [...USAGE_MODES, 'shell', ...moduleRoutes.map(({ key }) => key), 'auth'];
const unknown = wanted.find((target) => !all.includes(target));
if (unknown) throw new Error(`No module "${unknown}". There are: ${all.join(', ')}`);
const targets = wanted.length > 0 ? wanted : all;

const bundle = await buildAndroidBundle();
const commandFor = (target: string) => {
  const script = USAGE_MODES.includes(target) ? 'walkRoles.ts' : 'walkTarget.ts';
  return [process.execPath, '--import', 'tsx', join(import.meta.dirname, script), bundle, target];
};
const flags = options.trace ? ['--trace'] : [];
// A walk spends half of its time waiting for the app's timers.
const lanes = Number(options.lanes) || Math.ceil(availableParallelism() * 1.5);
let failed = 0;
async function walk(target: string) {
  const start = Date.now();
  const { ok, output } = await run([...commandFor(target), ...flags], { minutes: 5 });
  const seconds = ((Date.now() - start) / 1000).toFixed(1);
  console.log(`${ok ? '✓' : '✗'} ${target} (${seconds} s): ${output.trim()}`);
  if (!ok) failed++;
}
const queue = targets.values();
const lane = async () => {
  for (const target of queue) await walk(target);
};
await Promise.all(Array.from({ length: lanes }, lane));
console.log(`${targets.length - failed} passed, ${failed} failed`);
process.exit(failed > 0 ? 1 : 0);
