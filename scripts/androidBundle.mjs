import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { exportApp } from './exportApp.mjs';

/** For a release bundle of readable JavaScript, where a phone gets bytecode. */
export const READABLE = ['--no-bytecode', '--no-minify'];

/** @param {string} exported the output folder of `expo export` */
export function androidBundleIn(exported) {
  const folder = join(exported, '_expo', 'static', 'js', 'android');
  return join(folder, readdirSync(folder)[0] ?? '');
}

/** Returns the file of the release bundle. */
export const buildAndroidBundle = async () => androidBundleIn(await exportApp('android', READABLE));
