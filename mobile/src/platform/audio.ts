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
        const { durationMillis } = recorder.getStatus();
        const durationMs = Math.max(Date.now() - startedAt, durationMillis || 0);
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
  /** Again and again while it sounds. */
  onProgress(position: SoundPosition): void;
  /** It has come to its end or can't be played. */
  onEnd(): void;
};

/** Plays the sound at an address. The result ends it and lets it go. */
export function playSound(url: string, { onProgress, onEnd }: SoundListener): () => void {
  const player = createAudioPlayer(url, { updateInterval: 100 });
  player.addListener('playbackStatusUpdate', (status) => {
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
    player.remove();
  };
}
