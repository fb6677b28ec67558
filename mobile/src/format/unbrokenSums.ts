const SUM_SPACES = /\b\d{1,3}(?: \d{3})+\b| ₽/g;

/** The text with no-break spaces in its sums, so that "1 250 000 ₽" stays on one line. */
export const unbrokenSums = (text: string) =>
  text.replace(SUM_SPACES, (sum) => sum.replace(/ /g, '\u00a0'));
