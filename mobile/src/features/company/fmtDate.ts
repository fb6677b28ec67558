import { formatMinuteRu } from '@/format/formatDateTimeRu';

/** Date and time; a value that is no date shows as it came. */
export const fmtDate = (value: string | null | undefined) => formatMinuteRu(value, value || '—');
