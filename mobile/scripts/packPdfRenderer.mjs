// Packs pdf.js into src/files/pdfRenderer.json, so that the viewer page carries its renderer with
// it. Run it after a change of the pdfjs-dist version: node mobile/scripts/packPdfRenderer.mjs
import { readFileSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { gzipSync } from 'node:zlib';

const { resolve } = createRequire(import.meta.url);
const pack = (file) =>
  gzipSync(readFileSync(resolve(`pdfjs-dist/legacy/build/${file}`)), { level: 9 }).toString(
    'base64',
  );

const packed = {
  version: JSON.parse(readFileSync(resolve('pdfjs-dist/package.json'), 'utf8')).version,
  library: pack('pdf.min.mjs'),
  worker: pack('pdf.worker.min.mjs'),
};
writeFileSync(
  new URL('../src/files/pdfRenderer.json', import.meta.url),
  `${JSON.stringify(packed, null, 2)}\n`,
);
