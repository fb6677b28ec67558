// Generates the Android project in a copy and checks what the system reads in it: the permissions,
// the links that open the app, the look of the navigation bar, and how requests are sent.
import assert from 'node:assert/strict';
import { cpSync, existsSync, mkdirSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { run } from './processes.mjs';
import { ROOT } from './root.mjs';

const MANIFEST = join('src', 'main', 'AndroidManifest.xml');
const PERMISSIONS = [
  'ACCESS_COARSE_LOCATION',
  'ACCESS_FINE_LOCATION',
  'ACCESS_NETWORK_STATE',
  'INTERNET',
  'MODIFY_AUDIO_SETTINGS',
  'POST_NOTIFICATIONS',
  // Up to Android 12 picking a photo needs them; later the system's own picker needs none.
  'READ_EXTERNAL_STORAGE until 32',
  'RECORD_AUDIO',
  'VIBRATE',
  'WRITE_EXTERNAL_STORAGE until 32',
];

/** @param {string} xml */
const permissionsOf = (xml) =>
  [...xml.matchAll(/<uses-permission[^>]*>/g)].map(([tag]) => ({
    name: /android:name="(?:android\.permission\.)?([^"]+)"/.exec(tag)?.[1] ?? tag,
    until: /maxSdkVersion="(\d+)"/.exec(tag)?.[1],
    isRemoved: tag.includes('tools:node="remove"'),
  }));

/** The packages' permissions are merged into the app when it is built. */
function permissionsOfPackages() {
  const modules = join(ROOT, 'node_modules');
  return readdirSync(modules)
    .flatMap((name) =>
      name.startsWith('@') ? readdirSync(join(modules, name)).map((sub) => join(name, sub)) : name,
    )
    .map((name) => join(modules, name, 'android', MANIFEST))
    .filter((file) => existsSync(file))
    .flatMap((file) => permissionsOf(readFileSync(file, 'utf8')));
}

const project = join(ROOT, '.cache', 'native-project');
rmSync(project, { recursive: true, force: true });
mkdirSync(project, { recursive: true });
for (const name of ['app.json', 'app.config.js', 'package.json', 'assets', 'plugins']) {
  cpSync(join(ROOT, 'mobile', name), join(project, name), { recursive: true });
}
process.env.API_BASE_URL = 'https://crm.example.com/api';
const expo = join(ROOT, 'node_modules', '.bin', 'expo');
const { ok, output } = await run([expo, 'prebuild', '--platform', 'android', '--no-install'], {
  cwd: project,
});
assert.ok(ok, `The Android project could not be generated.\n${output}`);

const sources = join(project, 'android', 'app', 'src', 'main');
const manifest = readFileSync(join(project, 'android', 'app', MANIFEST), 'utf8');
const own = permissionsOf(manifest);
const removed = own.filter(({ isRemoved }) => isRemoved).map(({ name }) => name);
const requested = [...own, ...permissionsOfPackages()]
  .filter(({ name }) => !removed.includes(name))
  .map(({ name, until }) => (until ? `${name} until ${until}` : name));
assert.deepEqual(
  [...new Set(requested)].sort(),
  PERMISSIONS,
  'The app requests other permissions.',
);
assert.match(
  manifest,
  /BROWSABLE"\/>\s*<data android:scheme="tavrix"\/>/,
  'Links that begin with tavrix:// would not open the app.',
);
assert.deepEqual(
  [...manifest.matchAll(/android:host="crm\.example\.com" android:path="(.*?)"/g)].map(
    ([, path]) => path,
  ),
  ['/register', '/reset-password', '/verify-email'],
  'Other links of the web app would open the app.',
);
assert.match(manifest, /autoVerify="true"/, 'Links in e-mails would open the browser.');
assert.match(
  manifest,
  /default_notification_channel_id" android:value="default"/,
  'A push that names no channel would miss the one that the app creates.',
);
assert.match(
  readFileSync(join(sources, 'res', 'values', 'styles.xml'), 'utf8'),
  /name="android:enforceNavigationBarContrast"[^>]*>false</,
  'The system would lay a strip of its own colour under the navigation buttons.',
);
assert.ok(existsSync(join(sources, 'java', 'app', 'tavrix', 'network', 'SendOnce.java')));
assert.match(
  readFileSync(join(sources, 'java', 'app', 'tavrix', 'mobile', 'MainApplication.kt'), 'utf8'),
  /loadReactNative\(this\)\s+app\.tavrix\.network\.SendOnce\.install\(\)/,
  'The system would send a write again whose connection broke, and the server would do it twice.',
);
