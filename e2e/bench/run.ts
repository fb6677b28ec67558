/*
 * Runs the benchmark from the command line: builds the app and the empty one, serves both, and
 * takes the chosen parts through a browser round after round. Values gather in two maps, one for
 * each app, from which the table is printed at the end. With `--explain` a single figure is run
 * once after the warm-up, and the empty app is neither built nor measured.
 */
import { parseArgs } from 'node:util';
import { type Browser, chromium } from 'playwright-core';
import { freePort, startBackend } from '../../scripts/backend.mjs';
import { buildBrowserApp } from '../../scripts/browserApp.mjs';
import { findChromium } from '../../scripts/chromium.mjs';
import { countWork } from '../count/run.ts';
import { buildEmptyApp } from './emptyApp.ts';
import { figures, printTable, type Samples } from './figures.ts';
import { appParts, emptyParts, type Part, USED_PHONE } from './parts.ts';
import { Phone, type PhoneOptions } from './phone.ts';

const USER = { email: 'anna@stroydom.ru', password: 'demo1234' };

const { values: options } = parseArgs({
  options: {
    runs: { type: 'string', default: '20' },
    only: { type: 'string', multiple: true, default: [] },
    explain: { type: 'string' },
    port: { type: 'string' },
  },
});

const names = figures.map(({ name }) => name);
/**
 * `--explain` wins over `--only`; an empty list means all figures.
 */
const wanted = options.explain ? [options.explain] : options.only;
/**
 * Text that is no number becomes NaN, which `main` turns down.
 */
const runs = options.explain ? 1 : Number(options.runs);

/** A session of its own for each phone: renewing it would end that of the others. */
async function signIn(url: string) {
  const response = await fetch(`${url}/api/auth/mobile/login`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(USER),
  });
  const { accessToken, refreshToken } = (await response.json()) as Record<string, string>;
  if (!accessToken || !refreshToken) throw new Error('The demo user could not sign in.');
  return { 'mobile-access-token': accessToken, 'mobile-refresh-token': refreshToken };
}

async function measure(part: Part, phoneOptions: PhoneOptions, samples: Samples) {
  // Undefined counts as slow, since `Phone.take` has true as its default; only an explicit false
  // lifts the throttling.
  const phone = await Phone.take({ ...phoneOptions, isSlow: part.isSlow });
  try {
    await part.measure(phone, (figure, value) => {
      samples.set(figure, [...(samples.get(figure) ?? []), value]);
    });
  } finally {
    // Also after a failed measurement, so its context doesn't stay open.
    await phone.close();
  }
}

async function main(executablePath: string) {
  // Checked ahead of the builds, so that a mistyped option fails at once.
  if (!Number.isInteger(runs) || runs < 1) throw new Error('--runs must be a whole number.');
  for (const name of wanted) {
    if (!names.includes(name))
      throw new Error(`No figure "${name}". There are: ${names.join(', ')}`);
  }
  if (wanted.length === 0) await countWork();
  const appFolder = await buildBrowserApp();
  const emptyFolder = options.explain ? null : await buildEmptyApp('web');
  const port = Number(options.port) || (await freePort());
  const app = await startBackend({ port, appFolder, isLarge: true });
  const empty =
    emptyFolder && (await startBackend({ port: await freePort(), appFolder: emptyFolder }));
  const browser: Browser = await chromium.launch({ executablePath });
  // `--only "to money"` also picks the empty app's part with 'switch', its counterpart. A part
  // runs as a whole, so its other figures get values and rows in the table too.
  const isWanted = (part: Part) =>
    figures.some(
      ({ name, empty }) =>
        (wanted.length === 0 || wanted.includes(name)) &&
        [name, empty].some((one) => one && part.figures.includes(one)),
    );

  const measureAll = async (
    ofApp: Samples,
    ofEmpty: Samples,
    explained?: PhoneOptions['explained'],
  ) => {
    for (const part of appParts.filter(isWanted)) {
      // Later entries win: a part can override what a used phone remembers.
      const storage = { ...(await signIn(app.url)), ...USED_PHONE, ...part.storage };
      await measure(part, { browser, url: app.url, storage, explained }, ofApp);
    }
    if (!empty) return;
    for (const part of emptyParts.filter(isWanted)) {
      await measure(part, { browser, url: empty.url }, ofEmpty);
    }
  };

  const [ofApp, ofEmpty]: [Samples, Samples] = [new Map(), new Map()];
  // One round only warms the servers up.
  await measureAll(new Map(), new Map());
  for (let run = 1; run <= runs; run++) {
    const explained = options.explain ? { name: options.explain, appFolder } : null;
    await measureAll(ofApp, ofEmpty, explained);
    if (runs > 1) console.log(`Run ${run} of ${runs}`);
  }
  console.log();
  // After `--explain` the second map is empty, so the empty app's columns and budgets given as
  // ratios stay blank.
  printTable(ofApp, ofEmpty);
  await browser.close();
  // Ends the process without waiting for anything that is still open.
  process.exit(0);
}

const browserPath = findChromium();
if (!browserPath) throw new Error('No Chromium found: install it, or name it in CHROME_PATH.');
await main(browserPath);
