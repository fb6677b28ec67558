import { NavigationContext } from '@react-navigation/native';
import { useContext, useEffect, useState } from 'react';
import { KeptTabContext, type KeptValues } from './KeptTab';

// By the screen's navigation object, so the values go when the screen does.
const keptByScreen = new WeakMap<object, KeptValues>();

function valuesOf(navigation: object) {
  const values: KeptValues = keptByScreen.get(navigation) ?? new Map();
  keptByScreen.set(navigation, values);
  return values;
}

/**
 * `useState` for a section inside another module's modal, which unmounts while its screen is
 * covered: the value is back when the user returns. Inside a `KeptTab` it also outlives a change of
 * tab. Any other unmount drops it, as usual.
 * For a value that a request may set in the meantime, keep a store in it.
 * A new `key` doesn't reset the value, so the host keys the component by its record.
 */
export function useKeptState<Value>(key: string | undefined, create: () => Value) {
  const navigation = useContext(NavigationContext);
  const tab = useContext(KeptTabContext);
  const [value, setValue] = useState(() => {
    const kept = tab?.values ?? (navigation && keptByScreen.get(navigation));
    return key && kept?.has(key) ? (kept.get(key) as Value) : create();
  });
  useEffect(() => {
    if (!key || !navigation) return;
    const kept = tab?.values ?? valuesOf(navigation);
    kept.delete(key);
    return () => {
      if (tab?.isLeft() || !navigation.isFocused()) kept.set(key, value);
    };
  }, [navigation, tab, key, value]);
  return [value, setValue] as const;
}
