import { useEffect } from 'react';
import type * as phone from './useTouchFilter';

/** In a browser a control is pressed by the click that follows a touch, so that is what stops here. */
export const useTouchFilter: typeof phone.useTouchFilter = (refuses) => {
  useEffect(() => {
    const onClick = (event: MouseEvent) => {
      const { pageX, pageY, timeStamp: timestamp } = event;
      if (!refuses({ pageX, pageY, timestamp })) return;
      event.stopPropagation();
      event.preventDefault();
    };
    // No click follows on a disabled control, whose touches the phone hears too.
    const onTouch = ({ target, changedTouches: [touch], timeStamp: timestamp }: TouchEvent) => {
      if (!touch || !(target instanceof Element && target.closest(':disabled'))) return;
      refuses({ pageX: touch.pageX, pageY: touch.pageY, timestamp });
    };
    document.addEventListener('click', onClick, true);
    document.addEventListener('touchstart', onTouch, true);
    return () => {
      document.removeEventListener('click', onClick, true);
      document.removeEventListener('touchstart', onTouch, true);
    };
  }, [refuses]);
  return {};
};
