// Walks one target in a process of its own, with backends of its own: the walk changes their data.
import { readFileSync } from 'node:fs';
import vm from 'node:vm';
import { freePort, startBackend } from '../../scripts/backend.mjs';
import { DEMO_PEOPLE } from '../session.ts';
import { checkDoubleTap } from './checkDoubleTap.ts';
import { Walk } from './Walk.ts';

/** With the large company a screen may fill up, but beyond this a list is mounted whole. */
const MAX_MORE_VIEWS = 700;
const MAX_VIEWS = 2_000;

const [bundleFile = '', target = '', flag] = process.argv.slice(2);
const bundle = new vm.Script(readFileSync(bundleFile, 'utf8'), { filename: 'bundle.js' });

/** Each fault with the place where it first showed. */
const faults = new Map<string, string>();
let current: { name: string; walk: Walk } | undefined;

function report(text: string, trail = current?.walk.trail ?? []) {
  if (!faults.has(text)) faults.set(text, [current?.name, ...trail].join(' > '));
}
process.on('unhandledRejection', (error) => {
  report(`Unhandled rejection: ${(error as Error)?.stack?.split('\n', 3).join(' ') ?? error}`);
});

async function visit(
  name: string,
  backendUrl: string,
  email: string,
  maxSteps: number,
  maxModalSteps = maxSteps,
) {
  const onStep = (trail: string[]) => {
    if (flag === '--trace') console.log([name, ...trail].join(' > '));
  };
  const walk = new Walk({
    bundle,
    backendUrl,
    target,
    email,
    maxSteps,
    maxModalSteps,
    onStep,
    onFault: report,
  });
  current = { name, walk };
  const isReached = await walk.run();
  // A module may send an employee elsewhere.
  if (!isReached && email === DEMO_PEOPLE.owner) report('The module did not open');
  return {
    ...walk.mostViews,
    steps: `${walk.steps}${walk.steps < maxSteps ? '' : ' (the limit)'}`,
  };
}

const backend = async (isLarge: boolean) => startBackend({ port: await freePort(), isLarge });
const demo = await backend(false);
if (target === 'tasks') await checkDoubleTap({ bundle, onFault: report }, demo.url);
// The employee goes first, since the owner can take away their rights.
const employee = await visit('employee', demo.url, DEMO_PEOPLE.employee, 80);
const owner = await visit('owner', demo.url, DEMO_PEOPLE.owner, 300);
demo.stop();
const large = await backend(true);
// This visit looks for long lists, so one big form must not use up its steps.
const inLarge = await visit('large company', large.url, DEMO_PEOPLE.owner, 300, 8);
if (inLarge.count > Math.min(owner.count + MAX_MORE_VIEWS, MAX_VIEWS)) {
  report(`A list is not virtualised: ${inLarge.count} native views`, inLarge.trail);
}

console.log(
  `${owner.steps} controls, ${employee.steps} as an employee; ` +
    `${owner.count} views at most, ${inLarge.count} in the large company`,
);
for (const [text, place] of faults) console.log(`  ${place}:\n    ${text.slice(0, 400)}`);
if ([...faults.keys()].some((text) => / failed with 5\d\d$/.test(text))) {
  console.log(demo.output(), large.output());
}
process.exit(faults.size > 0 ? 1 : 0);
