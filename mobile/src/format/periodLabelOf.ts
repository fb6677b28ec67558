import { formatDateRuShort } from './formatDateRuShort';

/** Of two days, YYYY-MM-DD: 05.01.2026, or 25.12 — 05.01.2026. */
export const periodLabelOf = ({ from, to }: { from: string; to: string }) =>
  from === to
    ? formatDateRuShort(to)
    : `${formatDateRuShort(from).slice(0, 5)} — ${formatDateRuShort(to)}`;
