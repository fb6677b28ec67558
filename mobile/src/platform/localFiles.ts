import { Directory, File, FileMode, Paths } from 'expo-file-system';

function cacheFolder(): Directory {
  try {
    return Paths.cache;
  } catch (cause) {
    throw new Error('Каталог кэша недоступен', { cause });
  }
}

const FILES_KEPT = 20;
let filesWritten = 0;

/**
 * Writes a file into the cache and returns its location. Each file gets a folder of its own: one
 * that is being previewed or shared must not be replaced by another download of the same name.
 * Only the latest files are kept.
 */
export async function writeCacheFile(name: string, content: ArrayBuffer | string): Promise<string> {
  const downloads = new Directory(cacheFolder(), 'downloads');
  downloads.create({ idempotent: true });
  const older = downloads.list().sort((a, b) => (a.uri < b.uri ? -1 : 1));
  for (const old of older.slice(0, 1 - FILES_KEPT)) old.delete();
  const folder = new Directory(downloads, `${Date.now()}-${filesWritten++}`);
  folder.create();
  const file = new File(folder, name);
  file.write(typeof content === 'string' ? content : new Uint8Array(content));
  return file.uri;
}

/** In bytes, 0 when the system does not say; null when there is no such file. */
export async function fileSize(location: string): Promise<number | null> {
  const file = new File(location);
  return file.exists ? file.size : null;
}

export const readFileText = (location: string): Promise<string> => new File(location).text();
export const readFileBase64 = (location: string): Promise<string> => new File(location).base64();

/** A file that is already gone is no error. */
export async function deleteFile(location: string): Promise<void> {
  const file = new File(location);
  if (file.exists) file.delete();
}

/** The first bytes of a file, which may be too large to hold in memory. */
export async function readFileStart(location: string, maxBytes: number): Promise<Uint8Array> {
  const file = new File(location);
  const handle = file.open(FileMode.ReadOnly);
  try {
    return handle.readBytes(Math.min(maxBytes, file.size));
  } finally {
    handle.close();
  }
}
