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
    document.addEventListener('click', onClick, true);
    return () => document.removeEventListener('click', onClick, true);
  }, [refuses]);
  return {};
};
