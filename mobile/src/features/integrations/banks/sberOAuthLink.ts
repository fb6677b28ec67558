import { notifyError, notifyInfo } from '@/toast';

export type SberOAuthReturn = { kind: 'ok' } | { kind: 'error'; reason: string | null };

function reasonOf(url: string) {
  const encoded = /[?#&]reason=([^&#]+)/.exec(url)?.[1];
  try {
    return encoded ? decodeURIComponent(encoded.replaceAll('+', ' ')) : null;
  } catch {
    // Broken percent escapes: the general text reads better than the raw one.
    return null;
  }
}

export function parseSberOAuthFromUrl(url: unknown): SberOAuthReturn | null {
  if (typeof url !== 'string') return null;
  const kind = /[?#&]sber_oauth=(ok|error)(?=[&#]|$)/.exec(url)?.[1];
  if (!kind) return null;
  return kind === 'ok' ? { kind } : { kind: 'error', reason: reasonOf(url) };
}

/** Shows the bank's response once per link. Returns whether the link is such a response. */
export function handleSberOAuthUrl(url: string | null, handled: Set<string>): boolean {
  const result = parseSberOAuthFromUrl(url);
  if (!url || !result) return false;
  if (handled.has(url)) return true;
  handled.add(url);
  if (result.kind === 'ok') notifyInfo('Доступ к банку подтверждён.');
  else notifyError(result.reason ?? 'Не удалось подтвердить доступ к банку.');
  return true;
}
