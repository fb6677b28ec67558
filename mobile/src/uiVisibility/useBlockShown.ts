import { useContext } from 'react';
import { ShownCard } from './pageCardContext';
import { useShownInterface } from './useUiVisibility';

/** Tells whether a block of the page is on screen, by the same rule as `UiBlock`. */
export function useBlockShown(pageKey: string) {
  const card = useContext(ShownCard);
  const { blockVisible } = useShownInterface();
  return (blockId: string) =>
    card === undefined ? blockVisible(pageKey, blockId) : card === blockId;
}
