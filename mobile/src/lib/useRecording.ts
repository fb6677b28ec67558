import { useEffect, useRef, useState } from 'react';
import { type RecordedSound, type Recording, startRecording } from '@/platform/audio';
import { stopSound } from './useSound';

type Options = { onError?: (text: string) => void };

type Held = Promise<Recording | null> | null;

function take(holder: { current: Held }): Held {
  const held = holder.current;
  holder.current = null;
  return held;
}

/** Nobody waits for this sound any more, so nobody needs to know how it ended. */
const turnOff = (held: Held) =>
  held?.then((recording) => recording?.discard()).catch(() => undefined);

async function keep(held: Held) {
  return (await held)?.finish() ?? null;
}

/**
 * Records from the microphone. Each start is held as a promise, and whoever takes it out of the
 * holder ends it: so the microphone goes off whatever comes first, the second tap, the answer to
 * the permission question or the end of the component.
 */
export function useRecording({ onError }: Options = {}) {
  const held = useRef<Held>(null);
  /** Null while nothing is recorded. */
  const [startedAt, setStartedAt] = useState<number | null>(null);
  useEffect(() => () => void turnOff(take(held)), []);

  return {
    startedAt,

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
        setStartedAt(Date.now());
      } else {
        held.current = null;
        onError?.(failure);
      }
    },

    /** Null when nothing was being recorded, or when it is lost and `onError` was told. */
    finish: (): Promise<RecordedSound | null> => {
      setStartedAt(null);
      return keep(take(held)).catch(() => {
        onError?.('Не удалось сохранить запись.');
        return null;
      });
    },

    discard: () => {
      setStartedAt(null);
      turnOff(take(held));
    },
  };
}
