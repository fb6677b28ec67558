import { playSound, startRecording } from './audio';
import { writeCacheFile } from './localFiles';

const mockSteps: string[] = [];
const mockStep = (name: string) => () => void mockSteps.push(name);

const mockRecorder = {
  uri: '',
  prepareToRecordAsync: async () => {},
  record() {},
  getStatus: () => ({ durationMillis: 5_000 }),
  stop: async () => {},
  release() {},
};

jest.mock('expo-audio', () => ({
  RecordingPresets: {},
  requestRecordingPermissionsAsync: async () => ({ granted: true }),
  AudioModule: { AudioRecorder: jest.fn(() => mockRecorder) },
  setAudioModeAsync: async () => {},
  createAudioPlayer: () => ({
    addListener: () => ({ remove: mockStep('unsubscribe') }),
    play: mockStep('play'),
    pause: mockStep('pause'),
    remove: mockStep('remove'),
    release: mockStep('release'),
  }),
}));

const STOPPED = ['unsubscribe', 'pause', 'remove', 'release'];

test.each([
  ['a playing sound is silenced before its player is freed', true, ['play', ...STOPPED]],
  ['a sound that is stopped while it starts never plays', false, STOPPED],
])('%s', async (_, hasStarted, expected) => {
  mockSteps.length = 0;
  const stop = playSound('https://example.com/voice.m4a', { onProgress() {}, onEnd() {} });
  if (hasStarted) await Promise.resolve();
  stop();
  await Promise.resolve();
  expect(mockSteps).toEqual(expected);
});

test('the time that the app spends in the background is no part of a recording', async () => {
  mockRecorder.uri = await writeCacheFile('voice.m4a', 'sound');
  const recording = await startRecording();
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 60_000);
  expect(await recording?.finish()).toMatchObject({ uri: mockRecorder.uri, durationMs: 5_000 });
});
