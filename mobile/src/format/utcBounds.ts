// The backend filters by whole UTC days, whatever the device's time zone. A bound is undefined for
// an empty date, so that the request leaves it out.

export type UtcRange = { from: string | undefined; to: string | undefined };

/** The first millisecond of a YYYY-MM-DD day. */
export const utcDayStart = (day: string) => (day ? `${day}T00:00:00.000Z` : undefined);

/** The last millisecond of a YYYY-MM-DD day. */
export const utcDayEnd = (day: string) => (day ? `${day}T23:59:59.999Z` : undefined);

export const utcDayRange = (from: string, to: string): UtcRange => ({
  from: utcDayStart(from),
  to: utcDayEnd(to),
});

/** The bounds of a YYYY-MM month, or of the month of a YYYY-MM-DD day. */
export function utcMonthRange(yearMonth: string): UtcRange {
  const [year, month] = yearMonth.split('-').map(Number);
  if (!year || !month) return { from: undefined, to: undefined };
  return {
    from: new Date(Date.UTC(year, month - 1, 1)).toISOString(),
    to: new Date(Date.UTC(year, month, 1) - 1).toISOString(),
  };
}
