import * as http from '@/lib/http';

type FakeResponse = { status?: number; body?: unknown; headers?: Record<string, string> };
type Call = { method: string; path: string; body: unknown; headers: Record<string, string> };

let testsEnded = 0;
afterEach(() => {
  testsEnded += 1;
  jest.restoreAllMocks();
});

/**
 * Stands in for the network: each request goes to `handle` and is kept in `calls`. Paths are
 * without the base URL. The body of an upload is its `MultipartForm`. When `handle` fails, the
 * request gets no response.
 */
export function fakeBackend(handle: (call: Call) => FakeResponse | Promise<FakeResponse>) {
  const calls: Call[] = [];
  const respond = async (call: Call) => {
    try {
      return await handle(call);
    } catch {
      throw new http.NoResponseError(call.method);
    }
  };
  jest.spyOn(http, 'sendHttp').mockImplementation(async (url, init) => {
    const { method = 'GET', body: content, headers: sent = {}, responseType } = init;
    const call = {
      method,
      path: url.replace(/^https?:\/\/[^/]+\/api/, ''),
      body: typeof content === 'string' ? JSON.parse(content) : content,
      headers: sent,
    };
    calls.push(call);
    const testsBefore = testsEnded;
    const { status = 200, body, headers = {} } = await respond(call);
    // What a test has left running must not end in the next one and refetch its data.
    if (testsEnded > testsBefore) await new Promise(() => {});
    const text = body === undefined ? '' : typeof body === 'string' ? body : JSON.stringify(body);
    return {
      ok: status >= 200 && status < 300,
      status,
      headers: { get: (name: string) => headers[name.toLowerCase()] ?? null },
      text: () => text,
      arrayBuffer() {
        if (responseType !== 'arraybuffer') throw new Error('The file was requested as text.');
        return new TextEncoder().encode(text).buffer;
      },
    };
  });
  return calls;
}
