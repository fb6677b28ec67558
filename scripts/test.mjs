// All checks: `npm test`. One of them: `npm test -- e2e`, followed by that step's own arguments.
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { installChromium, installPackages } from './install.mjs';
import { run } from './processes.mjs';
import { ROOT } from './root.mjs';

/** @param {string} name */
const tool = (name) => join(ROOT, 'node_modules', '.bin', name);
const node = process.execPath;

const backendTests = () =>
  readdirSync(join(ROOT, 'dev-backend', 'src'), { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith('.test.ts'))
    .map((file) => join('dev-backend', 'src', file));

/** @type {Record<string, () => string[]>} */
const steps = {
  'types-mobile': () => [tool('tsc'), '-p', 'mobile', '--noEmit'],
  'types-backend': () => [tool('tsc'), '-p', 'dev-backend'],
  'types-e2e': () => [tool('tsc'), '-p', 'e2e'],
  lint: () => [tool('biome'), 'check', '--error-on-warnings'],
  compiler: () => [node, 'scripts/checkCompiler.mjs'],
  mobile: () => [node, 'scripts/mobileTests.mjs'],
  backend: () => [node, '--import', 'tsx', '--test', '--test-reporter=tap', ...backendTests()],
  native: () => [node, 'scripts/checkNativeProject.mjs'],
  android: () => [node, 'scripts/checkAndroidBundle.mjs'],
  walk: () => [node, '--import', 'tsx', 'e2e/walk/run.ts'],
  work: () => [node, '--import', 'tsx', 'e2e/count/run.ts'],
  browser: () => [node, 'scripts/buildBrowserApp.mjs'],
  e2e: () => [tool('playwright'), 'test', '--config', 'e2e'],
};

/** Words choose journeys by file name or title. What isn't our own option is Playwright's. */
function journeyOptions(/** @type {string[]} */ args) {
  const own = ['--pictures', '--impatient', '--slow'];
  process.env.JOURNEY_OPTIONS = args.filter((arg) => own.includes(arg)).join(' ');
  const words = args.filter((arg) => !arg.startsWith('-'));
  const others = args.filter((arg) => arg.startsWith('-') && !own.includes(arg));
  if (words.length === 0) return others;
  return ['--grep', words.join('|'), '--retries=0', '--trace=retain-on-failure', ...others];
}

const total = { passed: 0, failed: 0 };

/** A runner of tests says how many there were; any other step counts as one. */
function add(/** @type {boolean} */ ok, /** @type {string} */ output) {
  const counted =
    /^(\d+) passed, (\d+) failed$/m.exec(output) ?? /^# pass (\d+)\n# fail (\d+)$/m.exec(output);
  const passed = counted ? Number(counted[1]) : Number(ok);
  const failed = counted ? Number(counted[2]) : 0;
  total.passed += passed;
  total.failed += ok ? failed : Math.max(failed, 1);
  return counted ? `, ${passed} passed` : '';
}

/** One after the other. */
async function lane(/** @type {string[]} */ ...names) {
  for (const name of names) {
    const start = Date.now();
    const { ok, output } = await run(steps[name]?.() ?? [], { minutes: 30 });
    const count = add(ok, output);
    const seconds = ((Date.now() - start) / 1000).toFixed(1);
    console.log(`${ok ? '✓' : '✗'} ${name} (${seconds} s${count})`);
    if (!ok) console.log(output);
    else
      for (const [line] of output.matchAll(/^Only at the second attempt.*$/gm)) console.log(line);
  }
}

async function main() {
  const [only, ...more] = process.argv.slice(2);
  const step = only ? steps[only] : undefined;
  if (only && !step) {
    throw new Error(`No step "${only}". There are: ${Object.keys(steps).join(', ')}`);
  }
  await installPackages();
  if (step) {
    if (only === 'e2e') await installChromium();
    const { ok } = await run([...step(), ...(only === 'e2e' ? journeyOptions(more) : more)], {
      minutes: 60,
      show: true,
    });
    process.exit(ok ? 0 : 1);
  }
  // Jest takes most of the cores and the bundler the rest; the other checks need one between them.
  await Promise.all([
    installChromium(),
    lane('mobile'),
    lane('types-mobile', 'types-backend', 'types-e2e', 'lint', 'backend', 'native', 'compiler'),
    lane('android', 'browser'),
  ]);
  // Each of these fills the machine, and the journeys time out when they have to share it.
  await lane('work', 'walk', 'e2e');
  console.log(`${total.passed} passed, ${total.failed} failed`);
  process.exit(total.failed > 0 ? 1 : 0);
}

main().catch((error) => {
  console.error(error.message);
  process.exit(1);
});
