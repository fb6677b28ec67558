import { spawn } from 'node:child_process';
import { ROOT } from './root.mjs';

/** @type {Set<number>} */
const running = new Set();

/** @param {number} pid of a process that leads a group of its own */
function endGroup(pid) {
  try {
    // Not SIGKILL: our own scripts then end what they have started, too.
    process.kill(-pid, 'SIGTERM');
  } catch {
    // It has ended by itself.
  }
}

for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) {
  process.on(signal, () => process.exit(1));
}
process.on('exit', () => running.forEach(endGroup));

/**
 * Runs a program to its end, but no longer than it may take, and ends all that it has started.
 * @param {string[]} command
 * @param {{ cwd?: string, minutes?: number, show?: boolean }} [options] `show` prints as it goes
 * @returns {Promise<{ ok: boolean, output: string }>}
 */
export function run([program = '', ...args], { cwd = ROOT, minutes = 15, show = false } = {}) {
  return new Promise((resolve) => {
    const child = spawn(program, args, {
      cwd,
      detached: true,
      stdio: ['ignore', show ? 'inherit' : 'pipe', show ? 'inherit' : 'pipe'],
      env: { ...process.env, CI: '1', EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1' },
    });
    let output = '';
    for (const stream of [child.stdout, child.stderr]) {
      stream?.setEncoding('utf8').on('data', (text) => {
        output += text;
      });
    }
    const { pid } = child;
    if (pid) running.add(pid);
    const alarm = setTimeout(() => {
      output += `\nStopped after ${minutes} minutes.\n`;
      if (pid) endGroup(pid);
    }, minutes * 60_000);

    /** @param {boolean} ok */
    const end = (ok) => {
      clearTimeout(alarm);
      if (pid) running.delete(pid);
      resolve({ ok, output });
    };
    child.on('error', (error) => {
      output += error.message;
      end(false);
    });
    child.on('exit', (code) => {
      if (pid) endGroup(pid);
      // Whoever left the group could hold the output open for ever.
      setTimeout(end, 2_000, code === 0).unref();
    });
    child.on('close', (code) => end(code === 0));
  });
}
