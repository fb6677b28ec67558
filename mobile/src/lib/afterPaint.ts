/** Runs once the screen shows what has just changed: for work that would keep an answer to a tap back. */
export const afterPaint = (run: () => void) => requestAnimationFrame(() => setTimeout(run));
