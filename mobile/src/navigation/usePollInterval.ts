import { focusManager } from '@tanstack/react-query';
import { useSyncExternalStore } from 'react';
import { useScreenFocused } from './useScreenFocused';

const onForegroundChange = (changed: () => void) => focusManager.subscribe(changed);
const isInForeground = () => focusManager.isFocused();

/**
 * A `refetchInterval` that is off while the screen is covered or the app is in the background.
 * Pass the query's `enabled`: an idle query then doesn't re-render its screen when that is covered.
 */
export function usePollInterval(ms: number, enabled = true): number | false {
  const isFocused = useScreenFocused(enabled);
  const isForeground = useSyncExternalStore(onForegroundChange, isInForeground);
  return isFocused && isForeground && ms;
}
