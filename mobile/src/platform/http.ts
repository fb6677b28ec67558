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

function failWithoutConnection(cause: unknown): never {
  throw new Error(NO_CONNECTION, { cause });
}

/**
 * Sends one request. When the connection fails, before or during the response, the error has a
 * message that users can read.
 */
export async function sendHttp(url: string, init: HttpInit): Promise<HttpResponse> {
  if (init.body instanceof MultipartForm) {
    return sendForm(url, init, init.body).catch(failWithoutConnection);
  }
  const response = await fetch(url, init as RequestInit).catch(failWithoutConnection);
  const { ok, status, headers } = response;
  return {
    ok,
    status,
    headers,
    text: () => response.text().catch(failWithoutConnection),
    arrayBuffer: () => response.arrayBuffer().catch(failWithoutConnection),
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
