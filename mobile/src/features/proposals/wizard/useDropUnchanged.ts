import { useEffect } from 'react';
import { changedTexts } from './wizardFields';

type Texts = Record<string, string | null | undefined>;

/**
 * A save without a response may have stored the typed texts. Then they are no changes any more: sent
 * once more, they would undo a colleague's next ones. Without `stored` nothing has loaded yet.
 */
export function useDropUnchanged<Typed extends Texts>(
  stored: Typed | undefined,
  getTyped: () => Typed,
  set: (left: Typed) => void,
) {
  useEffect(() => {
    if (!stored) return;
    const typed = getTyped();
    const left = changedTexts(typed, stored);
    if (Object.keys(left).length < Object.keys(typed).length) set(left);
  });
}
