import { NavigationContext } from '@react-navigation/native';
import { useContext } from 'react';
import { useIsMounted } from '@/lib/useIsMounted';
import { watchTyping } from './typing';

/**
 * For an action whose result opens another screen: call it before the request, and what it returns
 * after it. Whoever has left the screen meanwhile, or types the next thing, is not pulled away.
 */
export function useLeadOn() {
  const isMounted = useIsMounted();
  const screen = useContext(NavigationContext);
  return () => {
    const hasTyped = watchTyping();
    return <Result>(open: () => Result) =>
      isMounted() && screen?.isFocused() !== false && !hasTyped() ? open() : undefined;
  };
}
