// Written by hand: the platform's date formatters are slow to call, and one that is kept goes on
// with the time zone in which it was made.

export const twoDigits = (value: number) => String(value).padStart(2, '0');

/** YYYY-MM-DD of the device's calendar, never of UTC's. */
export const formatLocalYmd = (date: Date) =>
  `${date.getFullYear()}-${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`;

export const formatLocalHm = (date: Date) =>
  `${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}`;

/** DD.MM.YYYY */
export const formatLocalDateRu = (date: Date) =>
  `${twoDigits(date.getDate())}.${twoDigits(date.getMonth() + 1)}.${String(date.getFullYear()).padStart(4, '0')}`;

/** DD.MM.YYYY, HH:MM */
export const formatLocalMinuteRu = (date: Date) =>
  `${formatLocalDateRu(date)}, ${formatLocalHm(date)}`;
