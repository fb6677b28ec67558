/**
 * The facts that are there, in one line: "Премии: 10 • Штрафы: 0". When the line wraps, a figure
 * stays with the word before it and no line starts with a bullet.
 */
export const bulleted = (...facts: (string | false | null | undefined)[]) =>
  facts
    .filter(Boolean)
    .join(' • ')
    .replace(/ (?=[•\d—-])/g, '\u00a0');
