import { writeCacheFile } from '@/platform/localFiles';
import { canShareFiles, openShareSheet } from '@/platform/shareSheet';
import { notifyError } from '@/toast';
import { extensionFromFileName } from './fileKinds';
import { sanitizeFileName } from './sanitizeFileName';

const SHARED_TEXT_TYPES = new Map([
  ['csv', 'text/csv'],
  ['html', 'text/html'],
  ['htm', 'text/html'],
  ['json', 'application/json'],
  ['txt', 'text/plain'],
]);

/** Keeps the bytes under their name in the cache folder and says where the file is. */
export const saveArrayBufferToCacheFile = (bytes: ArrayBuffer, fileName: string): Promise<string> =>
  writeCacheFile(sanitizeFileName(fileName), bytes);

/** Hands a file on the device to another app. */
export async function shareFileUri(
  location: string,
  dialogTitle?: string,
  mimeType?: string,
): Promise<void> {
  if (await canShareFiles()) await openShareSheet(location, { dialogTitle, mimeType });
  else notifyError('Отправка файла не поддерживается на этом устройстве.');
}

export async function saveAndShareArrayBuffer(
  bytes: ArrayBuffer,
  fileName: string,
  dialogTitle?: string,
): Promise<void> {
  await shareFileUri(await saveArrayBufferToCacheFile(bytes, fileName), dialogTitle);
}

/** The text is written as it is: a caller that wants a byte-order mark puts one in front. */
export async function saveUtf8TextAndShare(
  text: string,
  fileName: string,
  dialogTitle?: string,
): Promise<void> {
  const name = sanitizeFileName(fileName);
  const type = SHARED_TEXT_TYPES.get(extensionFromFileName(name));
  await shareFileUri(await writeCacheFile(name, text), dialogTitle, type);
}
