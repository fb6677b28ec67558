import { useContext } from 'react';
import type { BlockId, PageKey } from '@/uiPreferences';
import { ShownCard } from './pageCardContext';
import { useShownInterface } from './useUiVisibility';

/** Tells whether a block of the page is on screen, by the same rule as `UiBlock`. */
export function useBlockShown<Key extends PageKey>(pageKey: Key | undefined) {
  const card = useContext(ShownCard);
  const { blockVisible } = useShownInterface();
  return (blockId: BlockId<Key>) =>
    card === undefined ? blockVisible(pageKey ?? '', blockId) : card === blockId;
}
