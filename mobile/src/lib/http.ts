import { toFormData } from './formData';
import { MultipartForm } from './multipart';

export type HttpInit = {
  method?: string;
  headers?: Record<string, string>;
  body?: string | MultipartForm;
  cache?: 'no-store';
  /** For a file: its bytes would not survive being read as text. */
  responseType?: 'arraybuffer';
};

/** A response that has arrived in full. */
export type HttpResponse = {
  ok: boolean;
  status: number;
  headers: { get(name: string): string | null };
  text(): string;
  /** Only for a request with the `responseType` "arraybuffer". */
  arrayBuffer(): ArrayBuffer;
};

/**
 * The connection failed before the whole response was here. The server may have done what the
 * request asked for. Users can read the message.
 */
export class NoResponseError extends Error {
  constructor(readonly method: string) {
    super('Нет связи с сервером. Проверьте подключение к интернету.');
    this.name = 'NoResponseError';
  }
}

/**
 * Sends one request. A connection that fails, also during the body, raises `NoResponseError`.
 *
 * The global fetch is not used: on Android it takes a body that was cut off for a complete one, and
 * it would hold a whole upload in memory.
 */
export async function sendHttp(url: string, init: HttpInit): Promise<HttpResponse> {
  const { headers = {}, body, cache, responseType = 'text' } = init;
  const isForm = body instanceof MultipartForm;
  const method = init.method ?? (isForm ? 'POST' : 'GET');
  const content = isForm ? await toFormData(body) : body;
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    request.open(method, url);
    request.responseType = responseType;
    // By default Android waits for ever for a response that was lost on its way. Files take as long
    // as they need, and a job of the AI may take minutes.
    if (responseType === 'text' && !isForm) request.timeout = method === 'POST' ? 300_000 : 60_000;
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    if (cache) request.setRequestHeader('Cache-Control', 'no-cache, no-store');
    request.onload = () => {
      const { status } = request;
      resolve({
        ok: status >= 200 && status < 300,
        status,
        headers: { get: (name) => request.getResponseHeader(name) },
        text: () =>
          responseType === 'text'
            ? request.responseText
            : new TextDecoder().decode(request.response),
        arrayBuffer: () => request.response,
      });
    };
    request.onerror = () => reject(new NoResponseError(method));
    request.ontimeout = request.onerror;
    request.send(content);
  });
}
