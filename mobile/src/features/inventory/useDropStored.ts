import { useEffect, useEffectEvent } from 'react';
import type { Form } from '@/data/useRecordForm';
import type { RowTexts } from './RowTextField';

/**
 * Drops the texts that their records have by now, as after a save whose response was lost. Kept,
 * they would undo a colleague's next change.
 */
export function useDropStored<Item>(
  texts: Form<RowTexts>,
  items: readonly Item[],
  storedNames: (items: readonly Item[], typed: RowTexts) => string[],
) {
  const dropStored = useEffectEvent(() => {
    if (texts.hasUnsent()) texts.reset(storedNames(items, texts.getValues()));
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: whenever the records arrive anew.
  useEffect(() => dropStored(), [items]);
}
