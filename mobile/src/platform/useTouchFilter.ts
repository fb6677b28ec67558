import type { NativeTouchEvent, ViewProps } from 'react-native';

type Touch = Pick<NativeTouchEvent, 'pageX' | 'pageY' | 'timestamp'>;

/**
 * Props for the app's root view: a touch that the function refuses reaches no control, neither on
 * the page nor in a modal.
 */
export const useTouchFilter = (refuses: (touch: Touch) => boolean): ViewProps => ({
  onStartShouldSetResponderCapture: ({ nativeEvent }) => refuses(nativeEvent),
});
