import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { exportApp } from './exportApp.mjs';

/** Returns the file of the release bundle, as readable JavaScript. */
export async function buildAndroidBundle() {
  const app = await exportApp('android', ['--no-bytecode', '--no-minify']);
  const folder = join(app, '_expo', 'static', 'js', 'android');
  return join(folder, readdirSync(folder)[0] ?? '');
}
