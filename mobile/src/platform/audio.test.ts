import { playSound } from './audio';

const mockSteps: string[] = [];
const mockStep = (name: string) => () => void mockSteps.push(name);

jest.mock('expo-audio', () => ({
  RecordingPresets: {},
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
