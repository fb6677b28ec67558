import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { createServer } from 'node:net';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { ROOT } from './root.mjs';

/** @param {number} port 0 takes any free one */
async function tryPort(port) {
  const server = createServer().listen(port);
  await once(server, 'listening');
  const address = server.address();
  server.close();
  await once(server, 'close');
  return typeof address === 'object' && address ? address.port : port;
}

export const freePort = () => tryPort(0);

/** @param {number} port */
export const isPortFree = (port) =>
  tryPort(port).then(
    () => true,
    () => false,
  );

/** @typedef {{ port: number, appFolder?: string, isLarge?: boolean }} BackendOptions */

/** @param {BackendOptions & { output: 'inherit' | 'pipe' }} options */
export const backendProcess = ({ port, appFolder, isLarge, output }) =>
  spawn(process.execPath, ['--import', 'tsx', 'src/index.ts'], {
    cwd: join(ROOT, 'dev-backend'),
    env: {
      ...process.env,
      PORT: String(port),
      ...(appFolder ? { WEB_ROOT: appFolder } : {}),
      ...(isLarge ? { LARGE_COMPANY: '1' } : {}),
    },
    stdio: ['ignore', output, output],
  });

/**
 * Starts the development backend and waits until it responds.
 * @param {BackendOptions} options
 */
export async function startBackend(options) {
  const child = backendProcess({ ...options, output: 'pipe' });
  let log = '';
  for (const stream of [child.stdout, child.stderr]) {
    stream?.on('data', (text) => {
      log = (log + text).slice(-20_000);
    });
  }
  const stop = () => child.kill();
  process.on('exit', stop);
  const url = `http://localhost:${options.port}`;
  const giveUpAt = Date.now() + 60_000;
  while (!(await responds(url))) {
    if (child.exitCode !== null || Date.now() > giveUpAt) {
      stop();
      throw new Error(`The development backend did not start.\n${log}`);
    }
    await pause(100);
  }
  return { url, stop, output: () => log };
}

/** @param {string} url */
async function responds(url) {
  try {
    // The first request to the API seeds the demo company.
    const { ok } = await fetch(`${url}/api/dev/mail`, { signal: AbortSignal.timeout(2_000) });
    return ok;
  } catch {
    return false;
  }
}
