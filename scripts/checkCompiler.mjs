// Names the components and hooks that the React Compiler skips. A skipped one re-renders with every
// change of the screen's state, and neither the build nor a test says so.
// `npm test -- compiler [path…]`; a deliberate exception starts with the 'use no memo' directive.
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { join, relative } from 'node:path';
import { ROOT } from './root.mjs';

const require = createRequire(join(ROOT, 'mobile', 'package.json'));
const { transformSync } = require('@babel/core');
const compiler = require('babel-plugin-react-compiler');
const { version } = require('babel-plugin-react-compiler/package.json');

const SOURCES = join(ROOT, 'mobile', 'src');
/** Holds an empty file for each source text that compiled, so that a second run takes a second. */
const PASSED = join(ROOT, '.cache', 'compiler', version);

/** @param {string} file @param {string} source */
function skipsIn(file, source) {
  /** @type {Set<string>} */
  const skips = new Set();
  /** @param {unknown} _file @param {any} event */
  const logEvent = (_file, { kind, fnLoc, detail, data }) => {
    if (kind !== 'CompileError' && kind !== 'PipelineError') return;
    const start = fnLoc?.start.line ?? 1;
    const head = source.split('\n')[start - 1] ?? '';
    const name = /(?:function|const) (\w+)/.exec(head)?.[1] ?? 'a function';
    const line = detail?.primaryLocation?.()?.start?.line ?? start;
    skips.add(`${relative(ROOT, file)}:${line} ${name}: ${detail?.reason ?? data}`);
  };
  transformSync(source, {
    filename: file,
    configFile: false,
    babelrc: false,
    code: false,
    parserOpts: { plugins: file.endsWith('x') ? ['typescript', 'jsx'] : ['typescript'] },
    plugins: [[compiler, { target: '19', panicThreshold: 'none', logger: { logEvent } }]],
  });
  return [...skips];
}

const wanted = process.argv.slice(2);
const files = readdirSync(SOURCES, { recursive: true, encoding: 'utf8' })
  .map((name) => join(SOURCES, name))
  .filter((file) => /(?<!\.test)\.tsx?$/.test(file))
  .filter((file) => wanted.length === 0 || wanted.some((path) => file.includes(path)));
if (files.length === 0)
  throw new Error(`No source file has "${wanted.join('" or "')}" in its path.`);

mkdirSync(PASSED, { recursive: true });
let skipped = 0;
for (const file of files) {
  const source = readFileSync(file, 'utf8');
  const passed = join(PASSED, createHash('sha1').update(source).digest('hex'));
  const mayHaveComponents = file.endsWith('x') || /\buse[A-Z(]/.test(source);
  if (!mayHaveComponents || existsSync(passed)) continue;
  const skips = skipsIn(file, source);
  if (skips.length === 0) writeFileSync(passed, '');
  for (const skip of skips) console.log(`✗ ${skip}`);
  skipped += skips.length;
}
if (skipped > 0) {
  console.log(
    'The React Compiler skips these. Often it helps to move the code out of the component.',
  );
} else console.log(`The React Compiler skips nothing in ${files.length} files.`);
process.exit(skipped > 0 ? 1 : 0);
