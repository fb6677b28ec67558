type Answer = { status?: number; body?: unknown; headers?: Record<string, string> };
type Call = { method: string; path: string; body: unknown; headers: Record<string, string> };

/**
 * Stands in for the network: each request is answered by `answer` and kept in `calls`. Paths are
 * without the base address.
 */
export function fakeBackend(answer: (call: Call) => Answer | Promise<Answer>) {
  const calls: Call[] = [];
  jest.spyOn(globalThis, 'fetch').mockImplementation((async (url: string, init: RequestInit) => {
    const call = {
      method: init.method ?? 'GET',
      path: String(url).replace(/^https?:\/\/[^/]+\/api/, ''),
      body: typeof init.body === 'string' ? JSON.parse(init.body) : init.body,
      headers: (init.headers ?? {}) as Record<string, string>,
    };
    calls.push(call);
    const { status = 200, body, headers = {} } = await answer(call);
    const text = body === undefined ? '' : typeof body === 'string' ? body : JSON.stringify(body);
    return {
      ok: status >= 200 && status < 300,
      status,
      headers: { get: (name: string) => headers[name.toLowerCase()] ?? null },
      text: async () => text,
      arrayBuffer: async () => new TextEncoder().encode(text).buffer,
    };
  }) as unknown as typeof fetch);
  return calls;
}

afterEach(() => jest.restoreAllMocks());
