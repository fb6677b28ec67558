import { useEffect, useRef } from 'react';
import { isEqual } from '@/data/isEqual';
import { changedTexts } from './wizardFields';

type Texts = Record<string, string | null | undefined>;

/**
 * A save without a response may have stored the typed texts. Then they are no changes any more: sent
 * once more, they would undo a colleague's next ones. Without `stored` nothing has loaded yet, and
 * only a response can tell.
 */
export function useDropUnchanged<Typed extends Texts>(
  stored: Typed | undefined,
  getTyped: () => Typed,
  set: (left: Typed) => void,
) {
  const seen = useRef<Typed>(undefined);
  useEffect(() => {
    if (!stored || isEqual(stored, seen.current)) return;
    seen.current = stored;
    const typed = getTyped();
    const left = changedTexts(typed, stored);
    if (Object.keys(left).length < Object.keys(typed).length) set(left);
  });
}
