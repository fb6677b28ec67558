import { randomBytes } from 'node:crypto';

type Purpose = 'verify' | 'reset';
type MailToken = { purpose: Purpose; userId: string; until: number };

const LASTS_MS = 24 * 3_600_000;
const tokens = new Map<string, MailToken>();

export function newMailToken(purpose: Purpose, userId: string): string {
  const token = randomBytes(24).toString('base64url');
  tokens.set(token, { purpose, userId, until: Date.now() + LASTS_MS });
  return token;
}

/** Returns the id of the user the link was sent to. A link works once. */
export function useMailToken(purpose: Purpose, token: string): string | null {
  const found = tokens.get(token);
  if (found?.purpose !== purpose) return null;
  tokens.delete(token);
  return found.until < Date.now() ? null : found.userId;
}
