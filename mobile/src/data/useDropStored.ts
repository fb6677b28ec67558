import { useEffect, useEffectEvent, useRef } from 'react';
import { isSameText } from './formEdits';
import type { Form } from './useRecordForm';

/**
 * For a form with the texts that are typed into the rows of a list: drops those that their records
 * have by now, also as the server writes what a save without a response has sent.
 */
export function useDropStored<Item>(
  texts: Form<Record<string, string | undefined>>,
  items: readonly Item[],
  storedOf: (items: readonly Item[], name: string) => string | undefined,
) {
  const itemsBefore = useRef(items);
  const dropStored = useEffectEvent(() => {
    const before = itemsBefore.current;
    itemsBefore.current = items;
    if (!texts.hasUnsent()) return;
    const { edits, sending, unanswered } = texts.store.getState();
    const isOutdated = (name: string) => {
      const stored = storedOf(items, name);
      // Another row's change says nothing about a text that a save may be replacing, or may have.
      const isUnknown = name in { ...sending, ...unanswered };
      if (isUnknown && isSameText(storedOf(before, name), stored)) return false;
      const wasSent = edits[name] === unanswered?.[name];
      return edits[name] === stored || (wasSent && isSameText(edits[name], stored));
    };
    texts.reset(Object.keys(edits).filter(isOutdated));
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: whenever the records arrive anew.
  useEffect(() => dropStored(), [items]);
}
