// The backend has one field for both addresses; the web app packs them in the same way.
const MARKER = 'Фактический адрес:';

export const buildCounterpartyLegalAddress = (legal: string, actual: string) =>
  [legal.trim(), actual.trim() && `${MARKER} ${actual.trim()}`].filter(Boolean).join('\n\n');

export function parseCounterpartyLegalAddress(value: string | null | undefined) {
  const text = String(value ?? '');
  const at = text.indexOf(MARKER);
  if (at < 0) return { jur: text.trim(), fact: '' };
  return { jur: text.slice(0, at).trim(), fact: text.slice(at + MARKER.length).trim() };
}
