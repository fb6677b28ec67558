import { type Device, registry } from './device.ts';
import { SCREEN } from './Layout.ts';
import type { Untyped, View } from './views.ts';

const ABSENT = /Performance|^EX|^Expo|Unimodule|LocalStorage|SQLite|^UIManager$|Blob|DevLoading/;
const METRICS = { ...SCREEN, scale: 2.625, fontScale: 1 };
const INSETS = { top: 32, right: 0, bottom: 24, left: 0 };
const BOUNDARY = 'walk-boundary';

const constants = (values: object) => ({ getConstants: () => values });

type FormPart = { headers: [string, string][]; string?: string; uri?: string };

/** Android writes the headers of each part exactly as the app gives them. */
function multipartBody(parts: FormPart[], { files }: Device) {
  const chunks = parts.flatMap(({ headers, string = '', uri }) => [
    `--${BOUNDARY}\r\n${headers.map(([name, value]) => `${name}: ${value}\r\n`).join('')}\r\n`,
    uri ? (files.get(uri) ?? '') : string,
    '\r\n',
  ]);
  return Buffer.concat([...chunks, `--${BOUNDARY}--\r\n`].map((chunk) => Buffer.from(chunk)));
}

/** Behind `XMLHttpRequest`, which sends every request of the app. */
const networking = (device: Device) => ({
  async sendRequest(
    ...[method, url, id, given, data, responseType]: [
      string,
      string,
      number,
      [string, string][],
      Untyped,
      'text' | 'base64',
    ]
  ) {
    const headers = new Headers(given);
    if (data.formData) headers.set('content-type', `multipart/form-data; boundary=${BOUNDARY}`);
    const body = data.formData ? multipartBody(data.formData, device) : data.string;
    try {
      const response = await device.http(url, { method, headers, body });
      const received = Object.fromEntries(response.headers);
      const encoding = responseType === 'base64' ? 'base64' : 'utf8';
      device.emit('didReceiveNetworkResponse', [id, response.status, received, url]);
      device.emit('didReceiveNetworkData', [id, response.body.toString(encoding)]);
      device.emit('didCompleteNetworkResponse', [id, null]);
    } catch (error) {
      device.emit('didCompleteNetworkResponse', [id, String(error)]);
    }
  },
});

/** The native modules of React Native and of the packages that are not Expo's. */
export function reactNativeModules(device: Device) {
  const { storage, screenFrameOf } = device;
  type Done = (...results: unknown[]) => void;
  const modules: Record<string, object> = {
    PlatformConstants: constants({
      Version: 36,
      reactNativeVersion: { major: 0, minor: 86, patch: 3 },
    }),
    DeviceInfo: constants({ Dimensions: { window: METRICS, screen: METRICS } }),
    SourceCode: constants({ scriptURL: 'assets://index.android.bundle' }),
    AppState: constants({ initialAppState: 'active' }),
    I18nManager: constants({ isRTL: false }),
    StatusBarManager: constants({ HEIGHT: INSETS.top }),
    RNCSafeAreaContext: constants({
      initialWindowMetrics: { insets: INSETS, frame: { x: 0, y: 0, ...SCREEN } },
    }),
    Appearance: { getColorScheme: () => 'light' },
    IntentAndroid: {
      getInitialURL: async () => null,
      canOpenURL: async () => true,
      openURL: async () => true,
      openSettings: async () => {},
    },
    ShareModule: { share: async () => ({ action: 'sharedAction' }) },
    ImageLoader: { getSize: async () => ({ width: 800, height: 600 }) },
    Networking: networking(device),
    NativeMicrotasksCxx: { queueMicrotask },
    NativeDOMCxx: {
      measure(view: View, done: Done) {
        const { x, y, width, height } = screenFrameOf(view);
        done(0, 0, width, height, x, y);
      },
      getBoundingClientRect(view: View) {
        const { x, y, width, height } = screenFrameOf(view);
        return [x, y, width, height];
      },
      measureInWindow(view: View, done: Done) {
        const { x, y, width, height } = screenFrameOf(view);
        done(x, y, width, height);
      },
      measureLayout(view: View, ancestor: View, _onFail: Done, done: Done) {
        const [own, other] = [screenFrameOf(view), screenFrameOf(ancestor)];
        done(own.x - other.x, own.y - other.y, own.width, own.height);
      },
    },
    ExceptionsManager: {
      reportException({ message, stack }: { message: string; stack: { methodName: string }[] }) {
        // The navigation probes for this optional package.
        if (message.includes('RNCMaskedView')) return;
        const callers = stack.slice(0, 4).map(({ methodName }) => methodName);
        device.onFault(`${message.split('\n', 4).join(' ')} (${callers.join(' < ')})`);
      },
    },
    RNCAsyncStorage: {
      getAllKeys: (done: Done) => done(null, [...storage.keys()]),
      multiGet(keys: string[], done: Done) {
        const pairs = keys.map((key) => [key, storage.get(key)]);
        done(null, pairs);
      },
      multiSet(pairs: [string, string][], done: Done) {
        for (const [key, value] of pairs) storage.set(key, value);
        done();
      },
      multiRemove(keys: string[], done: Done) {
        for (const key of keys) storage.delete(key);
        done();
      },
    },
    RNCDatePicker: { open: async () => ({ action: 'dateSetAction', timestamp: Date.now() }) },
    RNCTimePicker: { open: async () => ({ action: 'timeSetAction', timestamp: Date.now() }) },
  };
  return registry((name) => modules[name] ?? constants({}), ABSENT);
}
