import { useEffect, useEffectEvent, useRef } from 'react';
import { isSameText } from './formEdits';
import { isEqual } from './isEqual';
import type { Form } from './useRecordForm';

/**
 * For a form with what is typed into the rows of a list: drops what their records have by now, also as
 * the server writes what a save without a response has sent.
 */
export function useDropStored<Item, Value = string>(
  form: Form<Record<string, Value | undefined>>,
  items: readonly Item[],
  storedOf: (items: readonly Item[], name: string) => Value | undefined,
  isSame: (typed: Value | undefined, stored: Value | undefined) => boolean = isSameText,
) {
  const { store } = form;
  /** By name, what was stored when its last save began. */
  const storedBefore = useRef<Record<string, Value | undefined>>({});
  const dropStored = useEffectEvent(() => {
    if (!form.hasUnsent()) return;
    const { edits, sending, unanswered } = store.getState();
    const isOutdated = (name: string) => {
      const stored = storedOf(items, name);
      // Another row's change says nothing about what a save may be replacing, or may have.
      const isUnknown = name in { ...sending, ...unanswered };
      if (isUnknown && isSame(storedBefore.current[name], stored)) return false;
      const wasSent = isEqual(edits[name], unanswered?.[name]);
      return isEqual(edits[name], stored) || (wasSent && isSame(edits[name], stored));
    };
    form.reset(Object.keys(edits).filter(isOutdated));
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: whenever the records arrive anew.
  useEffect(() => dropStored(), [items]);

  const noteStored = useEffectEvent((names: readonly string[]) => {
    for (const name of names) storedBefore.current[name] = storedOf(items, name);
  });
  useEffect(
    () =>
      store.subscribe((now, before) => {
        if (now.sending === before.sending) return;
        noteStored(
          Object.keys({ ...now.sending }).filter((one) => !(one in { ...before.sending })),
        );
        // A failed save may have been stored, and the list may have arrived since. If it was refused,
        // the old text, typed back meanwhile, is no change.
        if (now.timesSent === before.timesSent) dropStored();
      }),
    [store],
  );
}
