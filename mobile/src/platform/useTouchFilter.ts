import type { NativeTouchEvent, ViewProps } from 'react-native';

type Touch = Pick<NativeTouchEvent, 'pageX' | 'pageY' | 'timestamp'>;

/**
 * Props for the app's root view: the function hears of every touch, on the page and in modals. What it
 * refuses presses no control, which `onTap` sees to. A view that took the touch itself would keep the
 * list under the finger from scrolling.
 */
export const useTouchFilter = (
  refuses: (touch: Touch) => boolean,
  forget: () => void,
): ViewProps => ({
  onStartShouldSetResponderCapture: ({ nativeEvent }) => {
    refuses(nativeEvent);
    return false;
  },
  // It has become a scroll.
  onTouchCancel: forget,
});
