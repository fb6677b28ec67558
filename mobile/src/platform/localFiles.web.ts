import type * as phone from './localFiles';

// A browser has no cache folder: files live in its memory, each under an address of its own.
const addresses = new Map<string, string>();

/** The name under which a file was written; none for files that the user picked. */
export const cachedFileName = (location: string) =>
  [...addresses].find(([, address]) => address === location)?.[0];

export const writeCacheFile: typeof phone.writeCacheFile = async (name, content) => {
  const replaced = addresses.get(name);
  if (replaced) URL.revokeObjectURL(replaced);
  const address = URL.createObjectURL(new Blob([content]));
  addresses.set(name, address);
  return address;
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
