import { useEffect, useState } from 'react';
import { useScreenFocused } from '@/navigation/useScreenFocused';
import { playSound, type SoundPosition } from '@/platform/audio';

let endCurrent = () => {};

/** Stops whatever is playing, for example before a recording starts. */
export const stopSound = () => endCurrent();

/**
 * Plays and stops the audio at a URL. Only one plays at a time in the whole app; it stops on
 * unmount, when the screen is covered and when the URL changes.
 */
export function useSound(url: string) {
  const [sound, setSound] = useState<{ url: string; position: SoundPosition | null } | null>(null);
  const isFocused = useScreenFocused();
  if (sound && (!isFocused || sound.url !== url)) setSound(null);
  const current = isFocused && sound?.url === url ? sound : null;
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
    /** Null while nothing plays. */
    position,
    toggle: () => {
      if (!isLoading) setSound(isOn ? null : { url, position: null });
    },
  };
}
