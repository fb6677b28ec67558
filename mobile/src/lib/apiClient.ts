import { apiBaseUrl } from '@/platform/config';
import { type HttpAnswer, type HttpInit, sendHttp } from '@/platform/http';
import { type SessionTokens, useAuthStore } from '@/session/authStore';
import { parseFilenameFromContentDisposition } from './contentDisposition';
import type { MultipartForm } from './multipart';

type HttpMethod = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';

export type BlobWithMeta = {
  arrayBuffer: ArrayBuffer;
  filename: string | null;
  contentType: string | null;
  headers: HttpAnswer['headers'];
};

/** Raised for every answer outside 2xx. `body` is the parsed JSON, else the text, else null. */
export class ApiRequestError extends Error {
  constructor(
    readonly status: number,
    readonly path: string,
    readonly url: string,
    readonly method: string,
    readonly body: unknown,
  ) {
    super(`API request failed: ${status} ${method} ${url}`);
    this.name = 'ApiRequestError';
  }
}

const BASE_URL = apiBaseUrl();
const JSON_HEADERS = { 'Content-Type': 'application/json' };
const ACCOUNT_PATHS = '/auth/mobile/';

const withToken = (init: HttpInit, token: string | null): HttpInit => ({
  ...init,
  headers: token ? { ...init.headers, Authorization: `Bearer ${token}` } : { ...init.headers },
});

async function authorizedFetch(path: string, init: HttpInit): Promise<HttpAnswer> {
  const { accessToken, sessionNumber } = useAuthStore.getState();
  const sessionEnded = () => useAuthStore.getState().sessionNumber !== sessionNumber;

  let answer = await sendHttp(BASE_URL + path, withToken(init, accessToken));
  if (path.startsWith(ACCOUNT_PATHS)) return answer;
  if (answer.status === 401 && !sessionEnded()) {
    const renewed = await refreshMobileSession();
    if (renewed && !sessionEnded()) {
      answer = await sendHttp(BASE_URL + path, withToken(init, renewed));
    }
  }
  return answer;
}

let renewal: { sessionNumber: number; token: Promise<string | null> } | null = null;

/** One renewal at a time: everyone of the session who needs it meanwhile gets the same result. */
function refreshMobileSession(): Promise<string | null> {
  const { sessionNumber } = useAuthStore.getState();
  if (renewal?.sessionNumber === sessionNumber) return renewal.token;
  const started = { sessionNumber, token: renewSession() };
  renewal = started;
  return started.token.finally(() => {
    if (renewal === started) renewal = null;
  });
}

async function renewSession(): Promise<string | null> {
  const { refreshToken, sessionNumber, renewSession, clearAuth } = useAuthStore.getState();
  if (!refreshToken) return null;
  try {
    const answer = await sendHttp(`${BASE_URL}/auth/mobile/refresh`, {
      method: 'POST',
      headers: JSON_HEADERS,
      body: JSON.stringify({ refreshToken }),
    });
    if (answer.ok) {
      // Without a new refresh token the old one stays in use.
      const tokens = {
        refreshToken,
        ...(JSON.parse(await answer.text()) as Partial<SessionTokens>),
      };
      const { accessToken } = tokens;
      if (!accessToken) return null;
      const isStored = await renewSession(
        { ...tokens, accessToken },
        { sessionNumber, refreshToken },
      );
      return isStored ? accessToken : null;
    }
    if (answer.status === 401 || answer.status === 403) await clearAuth(sessionNumber);
  } catch {
    // Without a renewal the first request keeps its 401, which is what its caller reports.
  }
  return null;
}

function parseErrorBody(text: string | null): unknown {
  if (text === null || text.trim() === '') return null;
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

async function send<T>(
  path: string,
  init: HttpInit & { method: string },
  read: (answer: HttpAnswer) => Promise<T>,
): Promise<T> {
  const { sessionNumber } = useAuthStore.getState();
  const answer = await authorizedFetch(path, init);
  if (answer.ok) {
    const body = await read(answer);
    // Checked after the body has been read: a long download can outlast the session too.
    const sessionEnded = useAuthStore.getState().sessionNumber !== sessionNumber;
    if (sessionEnded && !path.startsWith(ACCOUNT_PATHS)) throw new Error('Сеанс завершён.');
    return body;
  }
  const text = await answer.text().catch(() => null);
  throw new ApiRequestError(
    answer.status,
    path,
    BASE_URL + path,
    init.method,
    parseErrorBody(text) ?? text,
  );
}

async function readJson<T>(answer: HttpAnswer): Promise<T> {
  const text = await answer.text();
  return (text.trim() === '' ? {} : JSON.parse(text)) as T;
}

async function readBlobWithMeta(answer: HttpAnswer): Promise<BlobWithMeta> {
  return {
    arrayBuffer: await answer.arrayBuffer(),
    filename: parseFilenameFromContentDisposition(answer.headers.get('Content-Disposition')),
    contentType: answer.headers.get('Content-Type'),
    headers: answer.headers,
  };
}

/** The one door to the backend: a JSON request whose empty answer counts as an empty object. */
export async function apiRequest<T = unknown>(
  path: string,
  method: HttpMethod,
  body?: unknown,
  init?: HttpInit,
): Promise<T> {
  const options = {
    method,
    headers: JSON_HEADERS,
    ...(body ? { body: JSON.stringify(body) } : {}),
    ...init,
  };
  return send(path, options, readJson<T>);
}

export const apiGetBlob = async (path: string): Promise<ArrayBuffer> =>
  send(path, { method: 'GET' }, (answer) => answer.arrayBuffer());

export const apiGetBlobWithMeta = async (path: string): Promise<BlobWithMeta> =>
  send(path, { method: 'GET' }, readBlobWithMeta);

export const apiPostJsonBlobWithMeta = async (path: string, body: unknown): Promise<BlobWithMeta> =>
  send(
    path,
    { method: 'POST', headers: JSON_HEADERS, body: JSON.stringify(body) },
    readBlobWithMeta,
  );

export const apiPostForm = async <T = unknown>(path: string, form: MultipartForm): Promise<T> =>
  send(path, { method: 'POST', body: form }, readJson<T>);

export const login = (email: string, password: string, companyId?: string) =>
  apiRequest<SessionTokens>('/auth/mobile/login', 'POST', {
    email,
    password,
    ...(companyId ? { companyId } : {}),
  });

/** Ends the session on this device at once, however long it takes to tell the backend. */
export async function logout(): Promise<void> {
  const { refreshToken, clearAuth } = useAuthStore.getState();
  const done = await Promise.allSettled([
    clearAuth(),
    refreshToken && apiRequest('/auth/mobile/logout', 'POST', { refreshToken }),
  ]);
  const failure = done.find((step) => step.status === 'rejected');
  if (failure) throw failure.reason;
}
