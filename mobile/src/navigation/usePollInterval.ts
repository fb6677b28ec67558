import { focusManager } from '@tanstack/react-query';
import { useSyncExternalStore } from 'react';
import { useScreenFocused } from './useScreenFocused';

const onForegroundChange = (changed: () => void) => focusManager.subscribe(changed);
const isInForeground = () => focusManager.isFocused();

/** A `refetchInterval` that is off while the screen is covered or the app is in the background. */
export function usePollInterval(ms: number): number | false {
  const isFocused = useScreenFocused();
  const isForeground = useSyncExternalStore(onForegroundChange, isInForeground);
  return isFocused && isForeground && ms;
}
