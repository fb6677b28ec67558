import { act, renderHook } from '@testing-library/react-native';
import { useScreenFocused } from '@/navigation/useScreenFocused';
import { type Recording, startRecording } from '@/platform/audio';
import { useRecording } from './useRecording';

jest.mock('@/platform/audio');
jest.mock('@/navigation/useScreenFocused');

test.each(['unmounted', 'covered'])(
  'two taps start one recording, which is discarded when the screen is %s before permission is given',
  async (left) => {
    const recording = { finish: jest.fn(), discard: jest.fn(async () => {}) };
    let grant = (_: Recording) => {};
    const permission = new Promise<Recording>((resolve) => {
      grant = resolve;
    });
    jest.mocked(startRecording).mockReset().mockReturnValue(permission);
    jest.mocked(useScreenFocused).mockReturnValue(true);
    const { result, rerender, unmount } = renderHook(() => useRecording());
    void result.current.start();
    void result.current.start();

    jest.mocked(useScreenFocused).mockReturnValue(false);
    if (left === 'covered') rerender(undefined);
    else unmount();
    await act(async () => grant(recording));
    expect(startRecording).toHaveBeenCalledTimes(1);
    expect(recording.discard).toHaveBeenCalledTimes(1);
    expect(result.current.isRecording).toBe(false);
  },
);
