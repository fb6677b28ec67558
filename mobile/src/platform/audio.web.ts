import type * as phone from './audio';

/** The phone's own format where the browser can write it. */
const FORMATS = [
  { type: 'audio/mp4', extension: 'm4a' },
  { type: 'audio/webm', extension: 'webm' },
] as const;

async function openMicrophone() {
  try {
    return await navigator.mediaDevices.getUserMedia({ audio: true });
  } catch (error) {
    if (error instanceof DOMException && error.name === 'NotAllowedError') return null;
    throw error;
  }
}

export const startRecording: typeof phone.startRecording = async () => {
  const microphone = await openMicrophone();
  if (!microphone) return null;
  const turnOff = () => {
    for (const track of microphone.getTracks()) track.stop();
  };
  const format = FORMATS.find(({ type }) => MediaRecorder.isTypeSupported(type));
  if (!format) {
    turnOff();
    throw new Error('This browser records in no known format');
  }
  const { type, extension } = format;
  const recorder = new MediaRecorder(microphone, { mimeType: type });
  const parts: Blob[] = [];
  recorder.ondataavailable = ({ data }) => parts.push(data);
  const stopped = new Promise<void>((resolve) => {
    recorder.onstop = () => resolve();
  });
  recorder.start();
  const startedAt = Date.now();

  const stop = async () => {
    if (recorder.state !== 'inactive') recorder.stop();
    turnOff();
    await stopped;
  };
  return {
    async finish() {
      const durationMs = Date.now() - startedAt;
      await stop();
      const sound = new Blob(parts, { type });
      if (sound.size === 0) throw new Error('Nothing was recorded');
      return { uri: URL.createObjectURL(sound), type, extension, durationMs };
    },
    discard: stop,
  };
};

export const playSound: typeof phone.playSound = (url, { onProgress, onEnd }) => {
  const sound = new Audio(url);
  const report = () =>
    onProgress({
      positionMs: sound.currentTime * 1000,
      durationMs: Number.isFinite(sound.duration) ? sound.duration * 1000 : null,
    });
  sound.onplaying = report;
  sound.ontimeupdate = report;
  sound.onended = onEnd;
  let isOver = false;
  sound.play().catch(() => {
    if (!isOver) onEnd();
  });
  return () => {
    isOver = true;
    sound.onplaying = sound.ontimeupdate = sound.onended = null;
    sound.pause();
    sound.removeAttribute('src');
  };
};
