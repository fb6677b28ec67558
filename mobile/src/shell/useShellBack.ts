import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { onBackButton } from '../platform/backButton';
import { consumeSectionBack } from '../uiVisibility/sectionBackStack';
import { OVERLAYS, type OverlayFlags, type ShowOverlay } from './overlays';

/** A second press right after a close was meant for what the first one closed. */
const GRACE_MS = 400;

type Shell = { flags: OverlayFlags; show: ShowOverlay };

/**
 * What a press of the back button does in the shell: it closes the first open overlay, else the
 * newest section that a screen has registered. The handler answers whether the press is used up.
 */
export function createBackHandler(shell: () => Shell) {
  let lastClose = 0;
  return () => {
    const { flags, show } = shell();
    const open = OVERLAYS.find((overlay) => flags[overlay]);
    if (open) show(null, open);
    if (open || consumeSectionBack()) {
      lastClose = Date.now();
      return true;
    }
    return Date.now() - lastClose < GRACE_MS;
  };
}

/** Listens to the button, and returns the handler for the module stack, which may hear it first. */
export function useShellBack(shell: Shell) {
  const latest = useRef(shell);
  useLayoutEffect(() => {
    latest.current = shell;
  });
  const [onBack] = useState(() => createBackHandler(() => latest.current));
  useEffect(() => onBackButton(onBack), [onBack]);
  return onBack;
}
