import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { createServer } from 'node:net';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { ROOT } from './root.mjs';

/** A port that nobody uses right now. */
export async function freePort() {
  const server = createServer().listen(0, '127.0.0.1');
  await once(server, 'listening');
  const address = server.address();
  server.close();
  await once(server, 'close');
  return typeof address === 'object' && address ? address.port : 0;
}

/**
 * Starts the development backend and waits until it answers.
 * @param {{ port: number, appFolder: string, output?: 'inherit' | 'pipe' }} options
 */
export async function startBackend({ port, appFolder, output = 'pipe' }) {
  const child = spawn(process.execPath, ['--import', 'tsx', 'src/index.ts'], {
    cwd: join(ROOT, 'dev-backend'),
    env: { ...process.env, PORT: String(port), WEB_ROOT: appFolder },
    stdio: ['ignore', output, output],
  });
  let said = '';
  for (const stream of [child.stdout, child.stderr]) {
    stream?.on('data', (text) => {
      said = (said + text).slice(-20_000);
    });
  }
  const url = `http://localhost:${port}`;
  const stop = () => child.kill();
  const giveUpAt = Date.now() + 30_000;
  while (!(await answers(url))) {
    if (child.exitCode !== null || Date.now() > giveUpAt) {
      stop();
      throw new Error(`The development backend did not start.\n${said}`);
    }
    await pause(100);
  }
  return { url, stop, child, output: () => said };
}

/** @param {string} url */
async function answers(url) {
  try {
    await fetch(url, { signal: AbortSignal.timeout(2_000) });
    return true;
  } catch {
    return false;
  }
}
