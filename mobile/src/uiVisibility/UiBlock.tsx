import { type ReactNode, useContext } from 'react';
import type { BlockId, PageKey } from '@/uiPreferences';
import { ShownCard } from './pageCardContext';
import { useShownInterface } from './useUiVisibility';

type UiBlockProps<Key extends PageKey> = {
  pageKey: Key;
  blockId: BlockId<Key>;
  children: ReactNode;
};

/** A section of a page: mounted while the user has not hidden it and its card is the active one. */
export function UiBlock<Key extends PageKey>(props: UiBlockProps<Key>) {
  const shownCard = useContext(ShownCard);
  if (shownCard === undefined) return <HideableBlock {...props} />;
  // A hidden block is never the active card.
  return shownCard === props.blockId ? props.children : null;
}

function HideableBlock({ pageKey, blockId, children }: UiBlockProps<PageKey>) {
  const { blockVisible } = useShownInterface();
  return blockVisible(pageKey, blockId) ? children : null;
}
