import { useEffect } from 'react';
import type * as phone from './useTouches';

/** In a browser the root view doesn't hear of the touches in modals, nor of those on disabled controls. */
export const useTouches: typeof phone.useTouches = (note, forget) => {
  useEffect(() => {
    const onTouch = ({ pageX, pageY, target, timeStamp: timestamp }: PointerEvent) =>
      note({ pageX, pageY, target, timestamp });
    document.addEventListener('pointerdown', onTouch, true);
    document.addEventListener('pointercancel', forget, true);
    return () => {
      document.removeEventListener('pointerdown', onTouch, true);
      document.removeEventListener('pointercancel', forget, true);
    };
  }, [note, forget]);
  return {};
};
