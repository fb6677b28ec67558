const NO_NAME = 'file';

/** A name that every file system and every app that gets the file can take. */
export function sanitizeFileName(name: string | null | undefined, maxLength = 200): string {
  const lastSegment = (name ?? '').trim().replaceAll('\\', '/').split('/').at(-1) ?? '';
  const safe = lastSegment
    .replaceAll('\0', '')
    .replace(/[\r\n\t]/g, ' ')
    .trim()
    .replace(/[?%*:|"<>]/g, '_')
    .replace(/[^a-zA-Z0-9_.\- а-яА-ЯёЁ]+/g, '_')
    .replace(/ +/g, ' ')
    .trim();
  if (safe === '' || safe === '.' || safe === '..') return NO_NAME;
  if (safe.length <= maxLength) return safe;

  const dot = safe.lastIndexOf('.');
  const hasExtension = dot > 0 && dot < safe.length - 1;
  if (!hasExtension) return safe.slice(0, maxLength);
  const extension = safe.slice(dot);
  return safe.slice(0, Math.max(1, maxLength - extension.length)) + extension;
}
