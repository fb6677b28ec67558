/** The label of a code; a code without one is shown as it came. */
export const labelOf = (
  labels: Readonly<Record<string, string>>,
  code: string,
  shownOtherwise = code,
): string => (Object.hasOwn(labels, code) && labels[code]) || shownOtherwise;

/** A code without a label, made readable. */
export const spaced = (code: string) => code.replaceAll('_', ' ');
