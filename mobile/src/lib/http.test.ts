import { sendHttp } from './http';
import { formOfFiles } from './multipart';

type Listener = (args: unknown[]) => void;
type NativeEvent = [name: string, ...args: unknown[]];
type Sent = {
  method: string;
  headers: Record<string, string>;
  data: unknown;
  responseType: string;
  timeout: number;
};

// React Native's own XMLHttpRequest; only the native side below it is faked.
const mockListeners = new Map<string, Set<Listener>>();
const mockNative = { respond: (_request: Sent): NativeEvent[] => [] };
jest.mock('react-native/Libraries/Network/RCTNetworking', () => ({
  __esModule: true,
  default: {
    addListener(name: string, listener: Listener) {
      const named = mockListeners.get(name) ?? new Set();
      mockListeners.set(name, named.add(listener));
      return { remove: () => named.delete(listener) };
    },
    sendRequest(
      ...[method, , , headers, data, responseType, , timeout, onCreated]: [
        string,
        string | undefined,
        string,
        Record<string, string>,
        unknown,
        string,
        boolean,
        number,
        (id: number) => void,
      ]
    ) {
      onCreated(1);
      const sent = { method, headers, data, responseType, timeout };
      for (const [name, ...args] of mockNative.respond(sent)) {
        for (const listener of [...(mockListeners.get(name) ?? [])]) listener([1, ...args]);
      }
    },
  },
}));

const STARTED: NativeEvent = ['didReceiveNetworkResponse', 200, { 'Content-Type': 'text/csv' }, ''];

beforeAll(() => {
  globalThis.XMLHttpRequest = jest.requireActual(
    'react-native/Libraries/Network/XMLHttpRequest',
  ).default;
});

test.each([
  { when: 'before the response', events: [] },
  { when: 'during the body', events: [STARTED] },
])('a connection that fails $when leaves no response', async ({ events }) => {
  mockNative.respond = () => [...events, ['didCompleteNetworkResponse', 'unexpected end', false]];
  for (const responseType of [undefined, 'arraybuffer'] as const) {
    await expect(sendHttp('http://a/b', { method: 'PATCH', responseType })).rejects.toMatchObject({
      name: 'NoResponseError',
      method: 'PATCH',
      message: expect.stringContaining('Нет связи с сервером'),
    });
  }
});

test('a lost response is not waited for for ever, a file as long as it takes', async () => {
  const timeouts: number[] = [];
  mockNative.respond = ({ timeout }) => {
    timeouts.push(timeout);
    return [['didCompleteNetworkResponse', 'timeout', true]];
  };
  const form = formOfFiles('file', { uri: 'file:///1', name: 'Акт.pdf' });
  for (const init of [{}, { responseType: 'arraybuffer' as const }, { body: form }]) {
    await expect(sendHttp('http://a/b', init)).rejects.toThrow('Нет связи с сервером');
  }
  expect(timeouts).toEqual([expect.any(Number), 0, 0]);
  expect(timeouts[0]).toBeGreaterThan(0);
});

test('a file arrives byte for byte, and its refusal is readable', async () => {
  const respondWith = (bytes: Uint8Array) => {
    mockNative.respond = () => [
      STARTED,
      ['didReceiveNetworkData', btoa(String.fromCharCode(...bytes))],
      ['didCompleteNetworkResponse', null, false],
    ];
    return sendHttp('http://a/b', { responseType: 'arraybuffer' });
  };
  const bytes = Uint8Array.from({ length: 256 }, (_, byte) => byte);
  expect(new Uint8Array((await respondWith(bytes)).arrayBuffer())).toEqual(bytes);
  expect((await respondWith(new TextEncoder().encode('Нет прав'))).text()).toBe('Нет прав');
});

test('an upload hands the form to the system, and a fresh read passes every cache', async () => {
  const sent: Sent[] = [];
  mockNative.respond = (request) => {
    sent.push(request);
    return [STARTED, ['didReceiveNetworkData', 'да'], ['didCompleteNetworkResponse', null]];
  };
  const form = formOfFiles('file', { uri: 'file:///1', name: 'Акт.pdf' });
  const response = await sendHttp('http://a/b', { method: 'POST', body: form });
  expect([response.ok, response.text(), response.headers.get('content-type')]).toEqual([
    true,
    'да',
    'text/csv',
  ]);
  await sendHttp('http://a/b', { cache: 'no-store' });
  expect(sent).toMatchObject([
    { method: 'POST', data: expect.any(FormData), headers: {}, responseType: 'text' },
    { method: 'GET', headers: { 'cache-control': 'no-cache, no-store' } },
  ]);
});
