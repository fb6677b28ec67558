/** A timestamp as a number to sort by. A missing or unreadable one counts as the oldest. */
export const epochMs = (value: string | null | undefined) => Date.parse(value ?? '') || 0;
