// Compiles the release bundle with Hermes, which refuses some syntax that Node accepts.
import { join } from 'node:path';
import { buildAndroidBundle } from './androidBundle.mjs';
import { run } from './processes.mjs';
import { ROOT } from './root.mjs';

const system = process.platform === 'darwin' ? 'osx-bin' : 'linux64-bin';
const hermesc = join(ROOT, 'node_modules', 'hermes-compiler', 'hermesc', system, 'hermesc');
const bytecode = join(ROOT, '.cache', 'android.hbc');
const bundle = await buildAndroidBundle();
const { ok } = await run([hermesc, '-w', '-emit-binary', '-out', bytecode, bundle], { show: true });
process.exit(ok ? 0 : 1);
