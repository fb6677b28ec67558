import { useEffect, useRef, useState } from 'react';
import { useScreenFocused } from '@/navigation/useScreenFocused';
import { type RecordedSound, type Recording, startRecording } from '@/platform/audio';
import { stopSound } from './useSound';

type Options = { onError?: (text: string) => void };

type Held = Promise<Recording | null> | null;

function take(holder: { current: Held }): Held {
  const held = holder.current;
  holder.current = null;
  return held;
}

/** The recording is thrown away, so a failure to stop it isn't reported. */
const turnOff = (held: Held) =>
  held?.then((recording) => recording?.discard()).catch(() => undefined);

async function keep(held: Held) {
  return (await held)?.finish() ?? null;
}

/**
 * Records from the microphone. A start is held as a promise, so that a second tap is ignored and a
 * recording is discarded even if the screen is left while the permission dialog is open. Keep the
 * stop button enabled while `isRecording`.
 */
export function useRecording({ onError }: Options = {}) {
  const held = useRef<Held>(null);
  const [isRecording, setRecording] = useState(false);
  // A covered screen stays mounted, but its stop button is out of reach.
  const isFocused = useScreenFocused();
  useEffect(() => {
    if (!isFocused) return;
    return () => {
      setRecording(false);
      turnOff(take(held));
    };
  }, [isFocused]);

  return {
    isRecording,

    start: async () => {
      if (held.current) return;
      stopSound();
      const starting = startRecording();
      held.current = starting;
      const failure = await starting.then(
        (recording) => (recording ? null : 'Доступ к микрофону запрещён.'),
        () => 'Не удалось начать запись.',
      );
      if (held.current !== starting) return;
      if (failure === null) {
        setRecording(true);
      } else {
        held.current = null;
        onError?.(failure);
      }
    },

    /** Null when nothing was being recorded, or when saving failed and `onError` was called. */
    finish: (): Promise<RecordedSound | null> => {
      setRecording(false);
      return keep(take(held)).catch(() => {
        onError?.('Не удалось сохранить запись.');
        return null;
      });
    },

    discard: () => {
      setRecording(false);
      turnOff(take(held));
    },
  };
}
