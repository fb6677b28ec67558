import { randomBytes } from 'node:crypto';

type Purpose = 'verify' | 'reset';

const tokens = new Map<string, { purpose: Purpose; userId: string }>();

export function newMailToken(purpose: Purpose, userId: string): string {
  const token = randomBytes(24).toString('base64url');
  tokens.set(token, { purpose, userId });
  return token;
}

/** Returns the id of the user the link was sent to. A link works once. */
export function useMailToken(purpose: Purpose, token: string): string | null {
  const found = tokens.get(token);
  if (found?.purpose !== purpose) return null;
  tokens.delete(token);
  return found.userId;
}
