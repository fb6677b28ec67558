import { randomBytes, randomUUID } from 'node:crypto';
import { type Company, companies, type Member, memberOf, type User, users } from './accounts';
import type { Stored } from './store';

const ACCESS_LASTS_MS = 15 * 60_000;
const REFRESH_LASTS_MS = 60 * 24 * 3_600_000;

/** The signed-in caller, their company and their membership in it. */
export type Me = {
  user: Stored<User>;
  company: Stored<Company>;
  member: Stored<Member>;
  sessionId: string;
};

type Session = {
  id: string;
  userId: string;
  companyId: string;
  accessToken: string;
  accessUntil: number;
  refreshToken: string;
  refreshUntil: number;
};

const sessions = new Map<string, Session>();
const byAccessToken = new Map<string, Session>();
const byRefreshToken = new Map<string, Session>();

const newToken = () => randomBytes(32).toString('base64url');

function forget(session: Session) {
  sessions.delete(session.id);
  byAccessToken.delete(session.accessToken);
  byRefreshToken.delete(session.refreshToken);
}

function issue(id: string, userId: string, companyId: string) {
  const session: Session = {
    id,
    userId,
    companyId,
    accessToken: newToken(),
    accessUntil: Date.now() + ACCESS_LASTS_MS,
    refreshToken: newToken(),
    refreshUntil: Date.now() + REFRESH_LASTS_MS,
  };
  sessions.set(id, session);
  byAccessToken.set(session.accessToken, session);
  byRefreshToken.set(session.refreshToken, session);
  return { accessToken: session.accessToken, refreshToken: session.refreshToken };
}

const stillMember = (session: Session) => memberOf({ id: session.companyId }, session.userId);

export const startSession = (userId: string, companyId: string) =>
  issue(randomUUID(), userId, companyId);

/** New tokens for a refresh token, which works once. */
export function renewSession(refreshToken: string) {
  const session = byRefreshToken.get(refreshToken);
  if (!session) return null;
  forget(session);
  if (session.refreshUntil < Date.now() || !stillMember(session)) return null;
  return issue(session.id, session.userId, session.companyId);
}

export function endSession(sessionId: string) {
  const session = sessions.get(sessionId);
  if (session) forget(session);
}

export function endSessionByRefreshToken(refreshToken: string) {
  const session = byRefreshToken.get(refreshToken);
  if (session) forget(session);
}

/** Everywhere, or only in one company. */
export function endSessionsOf(userId: string, companyId?: string) {
  for (const session of sessions.values()) {
    if (session.userId === userId && (!companyId || session.companyId === companyId)) {
      forget(session);
    }
  }
}

export function dropExpiredSessions() {
  for (const session of sessions.values()) if (session.refreshUntil < Date.now()) forget(session);
}

/** For tests: the next request with this token gets a 401 and has to renew the session. */
export function expireAccessToken(accessToken: string): boolean {
  const session = byAccessToken.get(accessToken);
  if (session) session.accessUntil = 0;
  return session !== undefined;
}

export function authenticate(accessToken: string): Me | null {
  const session = byAccessToken.get(accessToken);
  if (!session || session.accessUntil < Date.now()) return null;
  const user = users.get(session.userId);
  const company = companies.get(session.companyId);
  const member = stillMember(session);
  return user && company && member ? { user, company, member, sessionId: session.id } : null;
}
