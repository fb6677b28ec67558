import { createHash } from 'node:crypto';
import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { findChromium } from './chromium.mjs';
import { run } from './processes.mjs';
import { ROOT } from './root.mjs';

const INSTALLED = join(ROOT, 'node_modules', '.installed');
const NO_NETWORK = /ENOTFOUND|EAI_AGAIN|ECONNREFUSED|ECONNRESET|ETIMEDOUT|ENETUNREACH|ENOTCACHED/;

const wantedPackages = () =>
  createHash('sha1')
    .update(readFileSync(join(ROOT, 'package-lock.json')))
    .digest('hex');

/** Installs the packages, unless they are the ones that the lock file names. */
export async function installPackages() {
  if (existsSync(INSTALLED) && readFileSync(INSTALLED, 'utf8') === wantedPackages()) return;
  console.log('Installing packages…');
  // A person wants to hear soon that there is no network; CI rather waits until it is back.
  const retries = ['--fetch-retry-mintimeout=1000', `--fetch-retries=${process.env.CI ? 8 : 2}`];
  const { ok, output } = await run(['npm', 'install', '--no-progress', ...retries]);
  if (!ok) {
    throw new Error(
      NO_NETWORK.test(output)
        ? 'The packages could not be downloaded: check the network and try again.'
        : `The packages could not be installed.\n${output}`,
    );
  }
  // A new file, because worktrees can share the old one by a hard link.
  rmSync(INSTALLED, { force: true });
  writeFileSync(INSTALLED, wantedPackages());
}

/** The journeys need a browser, and fonts that have Russian letters and emoji. */
export async function installChromium() {
  if (findChromium()) return;
  const hint = 'No Chromium found: install it, or name it in CHROME_PATH.';
  if (!existsSync('/usr/bin/apt-get') || process.getuid?.() !== 0) throw new Error(hint);
  console.log('Installing Chromium…');
  process.env.DEBIAN_FRONTEND = 'noninteractive';
  const apt = ['apt-get', '-o', 'DPkg::Lock::Timeout=300', '-o', 'Acquire::Retries=5', '-y'];
  await run([...apt, 'update']);
  const packages = ['chromium-headless-shell', 'fonts-roboto', 'fonts-noto-color-emoji'];
  const { output } = await run([...apt, 'install', '--no-install-recommends', ...packages]);
  if (!findChromium()) throw new Error(`${hint}\n${output}`);
}
