import type { NativeTouchEvent, ViewProps } from 'react-native';

type Touch = Pick<NativeTouchEvent, 'pageX' | 'pageY' | 'timestamp'> & { target: unknown };

/**
 * Props for the app's root view: the function hears of every touch, on the page and in modals. A view
 * that took the touch itself would keep the list under the finger from scrolling.
 */
export const useTouches = (note: (touch: Touch) => void, forget: () => void): ViewProps => ({
  onStartShouldSetResponderCapture: ({ nativeEvent, target }) => {
    note({ ...nativeEvent, target });
    return false;
  },
  // It has become a scroll.
  onTouchCancel: forget,
});
