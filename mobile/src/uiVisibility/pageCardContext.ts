import { createContext, useContext } from 'react';
import type { EffectiveBlock } from '@/uiPreferences';

export type PageCardContext = {
  /** The page shows one block at a time. */
  enabled: boolean;
  pageKey: string;
  /** Null without card mode, and until it is known on which card the page opens. */
  activeBlockId: string | null;
  /** Ignores what is not among the visible blocks. */
  setActiveBlockId: (blockId: string) => void;
  visibleBlocks: EffectiveBlock[];
};

export const PageCards = createContext<PageCardContext | null>(null);

/** The cards of the enclosing page, for screens that switch the card themselves. */
export const useMobilePageCardContextOptional = () => useContext(PageCards);

/**
 * The card whose content is rendered. It is the deferred active card, so that a tapped chip responds
 * at once however heavy its card is. Undefined where all blocks show.
 */
export const ShownCard = createContext<string | null | undefined>(undefined);
