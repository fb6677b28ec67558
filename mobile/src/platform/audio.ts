import {
  AudioModule,
  createAudioPlayer,
  RecordingPresets,
  requestRecordingPermissionsAsync,
  setAudioModeAsync,
} from 'expo-audio';
import { fileSize } from './localFiles';

export type RecordedSound = { uri: string; type: string; extension: string; durationMs: number };

/** A microphone that is on, until one of the two is called. */
export type Recording = {
  /** Fails when there is nothing to keep. */
  finish(): Promise<RecordedSound>;
  discard(): Promise<void>;
};

const QUALITY = RecordingPresets.HIGH_QUALITY;

/** Turns the microphone on; null when the user refuses it to the app. */
export async function startRecording(): Promise<Recording | null> {
  if (!(await requestRecordingPermissionsAsync()).granted) return null;
  await setAudioModeAsync({ allowsRecording: true, playsInSilentMode: true });
  const recorder = new AudioModule.AudioRecorder(QUALITY);
  try {
    await recorder.prepareToRecordAsync(QUALITY);
    recorder.record();
  } catch (error) {
    recorder.release();
    throw error;
  }
  const startedAt = Date.now();

  return {
    async finish() {
      try {
        // It leaves out the time in the background, where the system pauses the recording.
        const durationMs = recorder.getStatus().durationMillis || Date.now() - startedAt;
        await recorder.stop();
        const { uri } = recorder;
        // The system leaves an empty file when it is stopped before the first sound.
        if (!uri || !(await fileSize(uri))) throw new Error('Nothing was recorded');
        return { uri, type: 'audio/mp4', extension: 'm4a', durationMs };
      } finally {
        recorder.release();
      }
    },
    discard: () => recorder.stop().finally(() => recorder.release()),
  };
}

export type SoundPosition = { positionMs: number; durationMs: number | null };

export type SoundListener = {
  /** Called repeatedly during playback. */
  onProgress(position: SoundPosition): void;
  /** Playback has finished or failed. */
  onEnd(): void;
};

/** Plays the audio at a URL. The returned function stops it and frees the player. */
export function playSound(url: string, { onProgress, onEnd }: SoundListener): () => void {
  const player = createAudioPlayer(url, { updateInterval: 100 });
  const subscription = player.addListener('playbackStatusUpdate', (status) => {
    const { playing, currentTime, duration, didJustFinish, error } = status;
    if (didJustFinish || error) onEnd();
    else if (playing) {
      onProgress({
        positionMs: currentTime * 1000,
        durationMs: duration > 0 ? duration * 1000 : null,
      });
    }
  });
  let isOver = false;
  setAudioModeAsync({ playsInSilentMode: true }).then(() => {
    if (!isOver) player.play();
  }, onEnd);
  return () => {
    isOver = true;
    subscription.remove();
    // On Android `remove` only unregisters the player, which would go on playing.
    player.pause();
    player.remove();
    player.release();
  };
}
