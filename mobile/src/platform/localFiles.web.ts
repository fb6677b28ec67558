import type * as phone from './localFiles';

// A browser has no cache folder: the latest files are kept in memory, as names by object URL.
const names = new Map<string, string>();
const FILES_KEPT = 20;

/** The name under which a file was written; none for files that the user picked. */
export const cachedFileName = (location: string) => names.get(location);

export const writeCacheFile: typeof phone.writeCacheFile = async (name, content) => {
  const url = URL.createObjectURL(new Blob([content]));
  names.set(url, name);
  for (const old of [...names.keys()].slice(0, -FILES_KEPT)) {
    URL.revokeObjectURL(old);
    names.delete(old);
  }
  return url;
};

const open = async (location: string) => (await fetch(location)).blob();

export const fileSize: typeof phone.fileSize = (location) =>
  open(location).then(
    (file) => file.size,
    () => null,
  );

export const readFileText: typeof phone.readFileText = async (location) =>
  (await open(location)).text();

export const readFileBase64: typeof phone.readFileBase64 = async (location) => {
  const file = await open(location);
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onerror = () => reject(reader.error);
    reader.onload = () => resolve(String(reader.result).replace(/^[^,]*,/, ''));
    reader.readAsDataURL(file);
  });
};

export const deleteFile: typeof phone.deleteFile = async (location) =>
  URL.revokeObjectURL(location);

export const readFileStart: typeof phone.readFileStart = async (location, maxBytes) =>
  new Uint8Array(await (await open(location)).slice(0, maxBytes).arrayBuffer());
