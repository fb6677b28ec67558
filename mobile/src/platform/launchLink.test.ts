import { Linking } from 'react-native';
import type * as launchLinks from './launchLink';

const mockKeystore = new Map<string, string>();
jest.mock('./secureStorage', () => ({
  secureGet: async (key: string) => mockKeystore.get(key) ?? null,
  secureSet: async (key: string, value: string) => void mockKeystore.set(key, value),
}));

/** A new run of the app, which the system says was started by this link. */
function startedBy(link: string) {
  jest.spyOn(Linking, 'getInitialURL').mockResolvedValue(link);
  let run: unknown;
  jest.isolateModules(() => {
    run = require('./launchLink');
  });
  return run as typeof launchLinks;
}

test('a link that did its work is not new when the system restarts the app with it', async () => {
  const first = startedBy('tavrix://verify-email?token=1');
  expect(await first.newLaunchLink()).toBe('tavrix://verify-email?token=1');
  first.forgetLaunchLink();
  expect(first.launchLink()).toBeNull();
  await new Promise(setImmediate);

  const restarted = startedBy('tavrix://verify-email?token=1');
  expect(await restarted.newLaunchLink()).toBeNull();
  expect(await restarted.launchLink()).toBe('tavrix://verify-email?token=1');

  const another = startedBy('tavrix://verify-email?token=2');
  expect(await another.newLaunchLink()).toBe('tavrix://verify-email?token=2');
});
