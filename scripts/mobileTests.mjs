// The app's unit tests. On a busy machine a test may run out of time through no fault of its own:
// files that fail get a second attempt with the machine to themselves.
import { mkdirSync, readFileSync, rmSync } from 'node:fs';
import { join, relative } from 'node:path';
import { run } from './processes.mjs';
import { ROOT } from './root.mjs';

const MOBILE = join(ROOT, 'mobile');
const RESULTS = join(ROOT, '.cache', `mobile-tests-${process.pid}.json`);

/** @param {string[]} args */
async function jest(...args) {
  const command = [join(ROOT, 'node_modules', '.bin', 'jest'), '--forceExit', '--silent'];
  const { output } = await run([...command, '--json', `--outputFile=${RESULTS}`, ...args], {
    cwd: MOBILE,
    minutes: 30,
  });
  try {
    return { output, ...JSON.parse(readFileSync(RESULTS, 'utf8')) };
  } catch {
    throw new Error(`The tests did not run to their end.\n${output}`);
  } finally {
    rmSync(RESULTS, { force: true });
  }
}

mkdirSync(join(ROOT, '.cache'), { recursive: true });
const first = await jest('--maxWorkers=60%', ...process.argv.slice(2));
let { output, numPassedTests: passed, numFailedTests: failed } = first;
let brokenFiles = first.numRuntimeErrorTestSuites;

/** @type {{ name: string, status: string, assertionResults: { status: string }[] }[]} */
const failedFiles = first.testResults.filter(
  (/** @type {{ status: string }} */ file) => file.status === 'failed',
);
if (failedFiles.length > 0) {
  const names = failedFiles.map(({ name }) => name);
  const second = await jest('--maxWorkers=2', '--runTestsByPath', ...names);
  const passedInThem = failedFiles
    .flatMap((file) => file.assertionResults)
    .filter(({ status }) => status === 'passed').length;
  passed += second.numPassedTests - passedInThem;
  failed = second.numFailedTests;
  brokenFiles = second.numRuntimeErrorTestSuites;
  output = second.output;
  if (second.success) {
    console.log(`Only at the second attempt: ${names.map((name) => relative(ROOT, name))}`);
  }
}
const isGood = failed + brokenFiles === 0 && passed > 0;
if (!isGood) console.log(output);
console.log(`${passed} passed, ${failed + brokenFiles} failed`);
process.exit(isGood ? 0 : 1);
