import { useEffect, useState } from 'react';
import { playSound, type SoundPosition } from '@/platform/audio';

let endCurrent = () => {};

/** For whoever needs silence: a microphone that is about to be turned on. */
export const stopSound = () => endCurrent();

/**
 * The sound at an address, to be played and stopped. One sounds at a time in the whole app; it ends
 * with the component and when the address changes.
 */
export function useSound(url: string) {
  const [sound, setSound] = useState<{ url: string; position: SoundPosition | null } | null>(null);
  const current = sound?.url === url ? sound : null;
  const isOn = current !== null;
  const position = current?.position ?? null;

  useEffect(() => {
    if (!isOn) return;
    const end = () => setSound(null);
    endCurrent();
    endCurrent = end;
    const stop = playSound(url, {
      onProgress: (now) => setSound({ url, position: now }),
      onEnd: end,
    });
    return () => {
      if (endCurrent === end) endCurrent = () => {};
      stop();
    };
  }, [isOn, url]);

  const isLoading = isOn && !position;
  return {
    isLoading,
    /** Where it is; null while it is silent. */
    position,
    toggle: () => {
      if (!isLoading) setSound(isOn ? null : { url, position: null });
    },
  };
}
