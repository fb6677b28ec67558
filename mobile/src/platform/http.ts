import { MultipartForm } from '@/lib/multipart';
import { toFormData } from './formData';

export type HttpInit = {
  method?: string;
  headers?: Record<string, string>;
  body?: string | MultipartForm;
  cache?: 'no-store';
};

/** The part of an HTTP response that the app reads. */
export type HttpResponse = {
  ok: boolean;
  status: number;
  headers: { get(name: string): string | null };
  text(): Promise<string>;
  arrayBuffer(): Promise<ArrayBuffer>;
};

const NO_CONNECTION = 'Нет связи с сервером. Проверьте подключение к интернету.';

/**
 * The connection failed before the whole response was here. The server may have done what the
 * request asked for. Users can read the message.
 */
export class NoResponseError extends Error {
  constructor(
    readonly method: string,
    cause?: unknown,
  ) {
    super(NO_CONNECTION, { cause });
    this.name = 'NoResponseError';
  }
}

/** Sends one request. A connection that fails, also during the body, raises `NoResponseError`. */
export async function sendHttp(url: string, init: HttpInit): Promise<HttpResponse> {
  const { body, method = body instanceof MultipartForm ? 'POST' : 'GET' } = init;
  const failWithoutResponse = (cause: unknown): never => {
    throw new NoResponseError(method, cause);
  };
  if (body instanceof MultipartForm) return sendForm(url, init, body).catch(failWithoutResponse);
  const response = await fetch(url, init as RequestInit).catch(failWithoutResponse);
  const { ok, status, headers } = response;
  return {
    ok,
    status,
    headers,
    text: () => response.text().catch(failWithoutResponse),
    arrayBuffer: () => response.arrayBuffer().catch(failWithoutResponse),
  };
}

/** The global fetch would hold a whole upload in memory; this one streams it from the disk. */
async function sendForm(url: string, init: HttpInit, form: MultipartForm): Promise<HttpResponse> {
  const body = await toFormData(form);
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    request.open(init.method ?? 'POST', url);
    for (const [name, value] of Object.entries(init.headers ?? {})) {
      request.setRequestHeader(name, value);
    }
    request.onload = () =>
      resolve({
        ok: request.status >= 200 && request.status < 300,
        status: request.status,
        headers: { get: (name) => request.getResponseHeader(name) },
        text: async () => request.responseText,
        arrayBuffer: async () => new TextEncoder().encode(request.responseText).buffer,
      });
    request.onerror = () => reject(new Error('no response'));
    request.ontimeout = request.onerror;
    request.send(body);
  });
}
