import { useEffect } from 'react';
import { Animated } from 'react-native';
import { useTopWindow } from '@/components/modals/modalStack';
import { NATIVE_DRIVER } from '@/platform/nativeDriver';
import { subscribeAppToast } from './appToast';
import { ToastBubble, toastOpacity, useCurrentToast } from './ToastBubble';

const FADE_IN_MS = 200;
const FADE_OUT_MS = 220;
const HOLD_MS = { error: 4500, success: 3200 };

/** Runs the current toast. It draws it too, unless a modal window lies above. */
export function ToastOverlayModal() {
  const covered = useTopWindow() !== null;

  useEffect(() => {
    let hideTimer: ReturnType<typeof setTimeout> | undefined;
    const fade = (toValue: number, duration: number, then: () => void) =>
      Animated.timing(toastOpacity, { toValue, duration, useNativeDriver: NATIVE_DRIVER }).start(
        ({ finished }) => finished && then(),
      );
    const clear = () => {
      clearTimeout(hideTimer);
      toastOpacity.stopAnimation();
      toastOpacity.setValue(0);
    };
    const unsubscribe = subscribeAppToast((message, type) => {
      clear();
      useCurrentToast.setState({ toast: { message, type } });
      fade(1, FADE_IN_MS, () => {
        hideTimer = setTimeout(
          () => fade(0, FADE_OUT_MS, () => useCurrentToast.setState({ toast: null })),
          HOLD_MS[type],
        );
      });
    });
    return () => {
      unsubscribe();
      clear();
      useCurrentToast.setState({ toast: null });
    };
  }, []);

  return covered ? null : <ToastBubble />;
}
