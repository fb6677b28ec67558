const CYRILLIC = /[\u0400-\u04ff]/;

/** Brings back a Russian file name whose UTF-8 bytes were read as single characters on the way. */
export function displayUploadFileName(name: string | null | undefined): string {
  const trimmed = (name ?? '').trim();
  if (trimmed === '' || CYRILLIC.test(trimmed)) return trimmed;
  const bytes = Uint8Array.from(trimmed, (character) => character.charCodeAt(0));
  const decoded = new TextDecoder().decode(bytes);
  return CYRILLIC.test(decoded) && !decoded.includes('\ufffd') ? decoded : trimmed;
}

/** A body that only announces its file shows the file's readable name. */
export function displayTaskMessageBody(
  body: string | null | undefined,
  firstFileName?: string | null,
): string {
  const text = (body ?? '').trim();
  const name = displayUploadFileName(firstFileName);
  const announced = ['Вложение:', 'Фотоотчёт:'].find((word) => text.startsWith(word));
  return announced && name ? `${announced} ${name}` : text;
}
