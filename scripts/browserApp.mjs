import { createHash } from 'node:crypto';
import {
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
} from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { run } from './processes.mjs';
import { ROOT } from './root.mjs';

const MOBILE = join(ROOT, 'mobile');
const EXPO = join(ROOT, 'node_modules', '.bin', 'expo');
const BUILDS = join(ROOT, '.cache', 'browser-app');
const NOT_SOURCE = new Set(['node_modules', 'dist', 'android', 'ios', 'test', '.expo']);
const SETTINGS = ['API_BASE_URL', 'PUBLIC_ADMIN_ORIGIN'];
const KEPT_BUILDS = 4;

/** @returns {string[]} */
function sourceFiles(folder = MOBILE) {
  return readdirSync(folder, { withFileTypes: true }).flatMap((entry) => {
    if (NOT_SOURCE.has(entry.name) || /\.test\.tsx?$/.test(entry.name)) return [];
    const path = join(folder, entry.name);
    return entry.isDirectory() ? sourceFiles(path) : [path];
  });
}

function fingerprint() {
  const hash = createHash('sha1');
  const howBuilt = fileURLToPath(import.meta.url);
  for (const file of [join(ROOT, 'package-lock.json'), howBuilt, ...sourceFiles()]) {
    hash.update(file.slice(ROOT.length)).update(readFileSync(file));
  }
  for (const name of SETTINGS) hash.update(`${name}=${process.env[name] ?? ''}`);
  return hash.digest('hex').slice(0, 16);
}

/** Others may be served from an older build at this moment, so the newest few stay. */
function dropOldBuilds() {
  const builds = readdirSync(BUILDS)
    .map((name) => ({ path: join(BUILDS, name), time: statSync(join(BUILDS, name)).mtimeMs }))
    .sort((a, b) => b.time - a.time);
  for (const { path } of builds.slice(KEPT_BUILDS)) rmSync(path, { recursive: true, force: true });
}

/** Builds the app for the browser, unless this very state was built before; gives the folder. */
export async function buildBrowserApp() {
  const folder = join(BUILDS, fingerprint());
  if (existsSync(folder)) return folder;
  console.log('Building the app for the browser…');
  mkdirSync(BUILDS, { recursive: true });
  const unfinished = `${folder}-${process.pid}`;
  const { ok, output } = await run(
    [EXPO, 'export', '--platform', 'web', '--source-maps', '--output-dir', unfinished],
    { cwd: MOBILE },
  );
  if (!ok) {
    rmSync(unfinished, { recursive: true, force: true });
    throw new Error(`The app could not be built for the browser.\n${output}`);
  }
  // Whoever built the same state meanwhile was first.
  if (existsSync(folder)) rmSync(unfinished, { recursive: true, force: true });
  else renameSync(unfinished, folder);
  dropOldBuilds();
  return folder;
}
