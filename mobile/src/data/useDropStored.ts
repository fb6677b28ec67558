import { useEffect, useEffectEvent } from 'react';
import { isSameText } from './formEdits';
import { isEqual } from './isEqual';
import type { Form } from './useRecordForm';

/**
 * By the form's store and by name, what was stored when its last save began. The screen may be opened
 * again while that runs.
 */
const storedBefore = new WeakMap<object, Record<string, unknown>>();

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
  const dropStored = useEffectEvent(() => {
    if (!form.hasUnsent()) return;
    const { edits, sending, unanswered } = store.getState();
    const before = storedBefore.get(store) as Record<string, Value | undefined> | undefined;
    const isOutdated = (name: string) => {
      const stored = storedOf(items, name);
      // Another row's change says nothing about what a save may be replacing, or may have.
      const isUnknown = name in { ...sending, ...unanswered };
      if (isUnknown && isSame(before?.[name], stored)) return false;
      const wasSent = isEqual(edits[name], unanswered?.[name]);
      return isEqual(edits[name], stored) || (wasSent && isSame(edits[name], stored));
    };
    form.reset(Object.keys(edits).filter(isOutdated));
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: whenever the records arrive anew.
  useEffect(() => dropStored(), [items]);

  const noteStored = useEffectEvent((names: readonly string[]) => {
    const stored = Object.fromEntries(names.map((name) => [name, storedOf(items, name)]));
    storedBefore.set(store, { ...storedBefore.get(store), ...stored });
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
