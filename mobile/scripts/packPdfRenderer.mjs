// Packs pdf.js into src/files/pdfRenderer.json, so that the viewer page carries its renderer with
// it. Run it after a change of the pdfjs-dist version: node mobile/scripts/packPdfRenderer.mjs
import { readFileSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { gzipSync } from 'node:zlib';

const { resolve } = createRequire(import.meta.url);
const read = (file) => readFileSync(resolve(`pdfjs-dist/${file}`), 'utf8');
const pack = (script) => gzipSync(script, { level: 9 }).toString('base64');

// The page has no origin, and there browsers start no worker that is a module.
const LAST_EXPORT = /export\s*\{[^}]*\};?\s*$/;
const workerModule = read('legacy/build/pdf.worker.min.mjs');
if (!LAST_EXPORT.test(workerModule)) throw new Error('The worker no longer ends with its exports');
const worker = `(() => { 'use strict';\n${workerModule.replace(LAST_EXPORT, '')}\n})();`;

const packed = {
  version: JSON.parse(read('package.json')).version,
  library: pack(read('legacy/build/pdf.min.mjs')),
  worker: pack(worker),
};
writeFileSync(
  new URL('../src/files/pdfRenderer.json', import.meta.url),
  `${JSON.stringify(packed, null, 2)}\n`,
);
