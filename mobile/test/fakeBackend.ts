import { MultipartForm } from '@/lib/multipart';
import * as http from '@/platform/http';

type FakeResponse = { status?: number; body?: unknown; headers?: Record<string, string> };
type Call = { method: string; path: string; body: unknown; headers: Record<string, string> };

const { sendHttp } = http;

/**
 * Stands in for the network: each request goes to `handle` and is kept in `calls`. Paths are
 * without the base URL. The body of an upload is its `MultipartForm`.
 */
export function fakeBackend(handle: (call: Call) => FakeResponse | Promise<FakeResponse>) {
  const calls: Call[] = [];
  const respond = async (url: string, init: http.HttpInit) => {
    const call = {
      method: init.method ?? 'GET',
      path: String(url).replace(/^https?:\/\/[^/]+\/api/, ''),
      body: typeof init.body === 'string' ? JSON.parse(init.body) : init.body,
      headers: init.headers ?? {},
    };
    calls.push(call);
    const { status = 200, body, headers = {} } = await handle(call);
    const text = body === undefined ? '' : typeof body === 'string' ? body : JSON.stringify(body);
    return {
      ok: status >= 200 && status < 300,
      status,
      headers: { get: (name: string) => headers[name.toLowerCase()] ?? null },
      text: async () => text,
      arrayBuffer: async () => new TextEncoder().encode(text).buffer,
    };
  };
  jest.spyOn(globalThis, 'fetch').mockImplementation(respond as unknown as typeof fetch);
  jest
    .spyOn(http, 'sendHttp')
    .mockImplementation((url, init) =>
      init.body instanceof MultipartForm ? respond(url, init) : sendHttp(url, init),
    );
  return calls;
}

afterEach(() => jest.restoreAllMocks());
