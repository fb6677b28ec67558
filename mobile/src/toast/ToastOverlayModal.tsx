import { useEffect } from 'react';
import { useTopModal } from '@/stores/modalStack';
import { subscribeAppToast } from './appToast';
import { FADE_IN_MS, FADE_OUT_MS, ToastBubble, useCurrentToast } from './ToastBubble';

const HOLD_MS = { error: 4500, success: 3200 };

/**
 * Times the current toast, and renders it unless a modal is open. Timers decide its life, not the
 * fades: a fade is cut short when the bubble moves into or out of a modal.
 */
export function ToastOverlayModal() {
  const covered = useTopModal() !== null;

  useEffect(() => {
    let hideTimer: ReturnType<typeof setTimeout> | undefined;
    const unsubscribe = subscribeAppToast((message, type) => {
      clearTimeout(hideTimer);
      useCurrentToast.setState({ toast: { message, type, shownAt: Date.now() }, leaving: false });
      hideTimer = setTimeout(() => {
        useCurrentToast.setState({ leaving: true });
        hideTimer = setTimeout(() => useCurrentToast.setState({ toast: null }), FADE_OUT_MS);
      }, FADE_IN_MS + HOLD_MS[type]);
    });
    return () => {
      unsubscribe();
      clearTimeout(hideTimer);
      useCurrentToast.setState({ toast: null });
    };
  }, []);

  return covered ? null : <ToastBubble />;
}
