/**
 * Marks a button as chosen. ARIA allows `aria-selected` on tabs but not on buttons, so the browser
 * gets `aria-pressed`; Android reads `accessibilityState`.
 */
export const selectedState = (selected: boolean | undefined) => ({
  accessibilityState: { selected },
  'aria-pressed': selected,
});
