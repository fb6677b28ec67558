import { type Directory, File, Paths } from 'expo-file-system';

function cacheFolder(): Directory {
  try {
    return Paths.cache;
  } catch (cause) {
    throw new Error('Каталог кэша недоступен', { cause });
  }
}

/** Writes a file into the cache folder, in place of one of the same name, and says where it is. */
export async function writeCacheFile(name: string, content: ArrayBuffer | string): Promise<string> {
  const file = new File(cacheFolder(), name);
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
