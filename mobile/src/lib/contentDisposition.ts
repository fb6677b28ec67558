/** The file name of a download, from whichever of the plain and the starred form comes first. */
export function parseFilenameFromContentDisposition(header: string | null): string | null {
  const found = header?.match(/filename\*?=(?:UTF-8''|")?([^";\n]+)/i)?.[1];
  if (found === undefined) return null;
  const name = found.replaceAll('"', '').trim();
  try {
    return decodeURIComponent(name);
  } catch {
    return name;
  }
}
