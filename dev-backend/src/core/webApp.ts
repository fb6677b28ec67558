import { readFile, stat } from 'node:fs/promises';
import { extname, join, resolve, sep } from 'node:path';
import { promisify } from 'node:util';
import { gzip } from 'node:zlib';
import type { Context } from 'hono';

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.map': 'application/json; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.ico': 'image/x-icon',
  '.ttf': 'font/ttf',
  '.woff2': 'font/woff2',
  '.wasm': 'application/wasm',
};

/** Tells the backend where the person who looks is. */
export const TIME_ZONE_COOKIE = 'timeZone';
const TELL_TIME_ZONE = `<script>
  document.cookie = '${TIME_ZONE_COOKIE}=' + Intl.DateTimeFormat().resolvedOptions().timeZone + '; path=/';
</script>`;

const PACKED_ALREADY = ['.png', '.jpg', '.woff2', '.ico'];

type Served = { changedAt: number; plain: Buffer; packed: Buffer };
const pack = promisify<Buffer, Buffer>(gzip);

/** The files of the browser app; any other URL opens the app itself. */
export function webApp(root: string) {
  const folder = resolve(root);
  const served = new Map<string, Served>();

  async function read(file: string): Promise<Served | null> {
    const found = await stat(file).catch(() => null);
    if (!found?.isFile()) return null;
    const known = served.get(file);
    if (known?.changedAt === found.mtimeMs) return known;
    const content = await readFile(file);
    const plain =
      extname(file) === '.html'
        ? Buffer.from(`${content}`.replace('</head>', `${TELL_TIME_ZONE}</head>`))
        : content;
    const packed = PACKED_ALREADY.includes(extname(file)) ? plain : await pack(plain);
    const made = { changedAt: found.mtimeMs, plain, packed };
    served.set(file, made);
    return made;
  }

  return async (c: Context) => {
    const requested = join(folder, c.req.path);
    const inside = requested.startsWith(folder + sep);
    const index = join(folder, 'index.html');
    const own = inside ? await read(requested) : null;
    // A missing script must get a 404, not the HTML page.
    if (!own && extname(requested)) return c.text('Такого файла нет.', 404);
    const file = own ? requested : index;
    const content = own ?? (await read(index));
    if (!content) return c.text('Приложение для браузера ещё не собрано.', 404);

    const packed =
      content.packed !== content.plain && /gzip/.test(c.req.header('Accept-Encoding') ?? '');
    // Built files carry their hash in the name, so they never change.
    const lasting = /[.-][0-9a-f]{16,}\./.test(file);
    return c.body(new Uint8Array(packed ? content.packed : content.plain), 200, {
      'Content-Type': TYPES[extname(file)] ?? 'application/octet-stream',
      'Cache-Control': lasting ? 'public, max-age=31536000, immutable' : 'no-cache',
      ...(packed ? { 'Content-Encoding': 'gzip', Vary: 'Accept-Encoding' } : {}),
    });
  };
}
