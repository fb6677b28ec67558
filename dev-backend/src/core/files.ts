import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';
import type { Context } from 'hono';
import { badRequest, notFound } from './errors';
import type { Me } from './sessions';
import { Collection, type Stored } from './store';

export type FileContent = { name: string; type: string; bytes: Uint8Array };

/** A file of a company, wherever it was attached. Its bytes are stored separately. */
export type StoredFile = {
  name: string;
  type: string;
  sizeBytes: number;
  authorUserId: string | null;
  /** What it is attached to. */
  entityType: string | null;
  entityId: string | null;
};

export const files = new Collection<StoredFile>();
const contents = new WeakMap<Stored<StoredFile>, Uint8Array>();

type Owner = { entityType: string | null; entityId: string | null };

export function storeFile(me: Pick<Me, 'company' | 'user'>, content: FileContent, owner: Owner) {
  const { name, type, bytes } = content;
  const file = files
    .of(me.company)
    .insert({ name, type, sizeBytes: bytes.length, authorUserId: me.user.id, ...owner });
  contents.set(file, bytes);
  return file;
}

export const bytesOf = (file: Stored<StoredFile>) => contents.get(file) ?? new Uint8Array();

/** A multipart body: `files` are the parts that carry one, in their order. */
export async function formOf(c: Context) {
  const form = await c.req.formData().catch(() => {
    throw badRequest('Файл не получен. Повторите загрузку.');
  });
  const sent: FileContent[] = [];
  const fields: Record<string, string> = {};
  for (const [key, value] of form.entries()) {
    if (typeof value === 'string') fields[key] = value;
    else {
      sent.push({
        name: value.name || 'file',
        type: value.type || 'application/octet-stream',
        bytes: new Uint8Array(await value.arrayBuffer()),
      });
    }
  }
  return { files: sent, fields };
}

/** The first file of a multipart body; responds with 400 when there is none. */
export async function fileOf(c: Context) {
  const { files: sent, fields } = await formOf(c);
  const [file] = sent;
  if (!file) throw badRequest('Выберите файл.');
  return { file, fields };
}

/** Only the starred form: readers that take the first name they find would stop at a plain one. */
export const sendFile = (
  c: Context,
  { name, type, bytes }: FileContent,
  headers: Record<string, string> = {},
) =>
  c.body(new Uint8Array(bytes), 200, {
    'Content-Type': type,
    'Content-Disposition': `attachment; filename*=UTF-8''${encodeURIComponent(name)}`,
    ...headers,
  });

const LINK_LASTS_MS = 3_600_000;
const key = randomBytes(32);
let lastExpiry = 0;

const signatureOf = (companyId: string, fileId: string, expires: string) =>
  createHmac('sha256', key).update(`${companyId}/${fileId}/${expires}`).digest('base64url');

/** An absolute URL that works without a session for an hour. Each call returns a new one. */
export function signedUrl(c: Context, company: { id: string }, file: Stored<StoredFile>) {
  // Named and in seconds as object stores write it, because the app reads the expiry from the URL.
  lastExpiry = Math.max(Date.now() + LINK_LASTS_MS, lastExpiry + 1);
  const expires = String(lastExpiry / 1000);
  const signature = signatureOf(company.id, file.id, expires);
  const origin = new URL(c.req.url).origin;
  return `${origin}/api/files/${company.id}/${file.id}/${encodeURIComponent(file.name)}?Expires=${expires}&Signature=${signature}`;
}

export function fileAtSignedUrl(c: Context): FileContent {
  const { companyId = '', fileId = '' } = c.req.param() as Record<string, string>;
  const { Expires: expires = '', Signature: signature = '' } = c.req.query();
  const expected = Buffer.from(signatureOf(companyId, fileId, expires));
  const given = Buffer.from(signature);
  const genuine = given.length === expected.length && timingSafeEqual(given, expected);
  const file = files.of({ id: companyId }).get(fileId);
  if (!genuine || Number(expires) * 1000 < Date.now() || !file) {
    throw notFound('Ссылка на файл устарела.');
  }
  return { name: file.name, type: file.type, bytes: bytesOf(file) };
}
