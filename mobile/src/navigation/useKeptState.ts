import { NavigationContext } from '@react-navigation/native';
import { useContext, useEffect, useState } from 'react';

// By the screen's navigation object, so the values go when the screen does.
const keptByScreen = new WeakMap<object, Map<string, unknown>>();

/**
 * `useState` for a section inside another module's modal, which unmounts while its screen is
 * covered: the value is back when the user returns. Any other unmount drops it, as usual.
 * For a value that a request may set in the meantime, keep a store in it.
 * A new `key` doesn't reset the value, so the host keys the component by its record.
 */
export function useKeptState<Value>(key: string | undefined, create: () => Value) {
  const navigation = useContext(NavigationContext);
  const [value, setValue] = useState(() => {
    const kept = navigation && keptByScreen.get(navigation);
    return key && kept?.has(key) ? (kept.get(key) as Value) : create();
  });
  useEffect(() => {
    if (!key || !navigation) return;
    const kept = keptByScreen.get(navigation) ?? new Map<string, unknown>();
    keptByScreen.set(navigation, kept);
    kept.delete(key);
    return () => {
      if (!navigation.isFocused()) kept.set(key, value);
    };
  }, [navigation, key, value]);
  return [value, setValue] as const;
}
