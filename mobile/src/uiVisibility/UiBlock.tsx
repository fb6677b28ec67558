import { type ReactNode, useContext } from 'react';
import { DrawnCard } from './pageCardContext';
import { useShownInterface } from './useUiVisibility';

type UiBlockProps = { pageKey: string; blockId: string; children: ReactNode };

/** A section of a page: mounted while the user has not hidden it and its card is the active one. */
export function UiBlock(props: UiBlockProps) {
  const drawnCard = useContext(DrawnCard);
  if (drawnCard === undefined) return <HideableBlock {...props} />;
  // A hidden block is never the active card.
  return drawnCard === props.blockId ? props.children : null;
}

function HideableBlock({ pageKey, blockId, children }: UiBlockProps) {
  const { blockVisible } = useShownInterface();
  return blockVisible(pageKey, blockId) ? children : null;
}
