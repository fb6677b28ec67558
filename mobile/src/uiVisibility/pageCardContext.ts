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

/** The cards of the page around this, for screens that change the card themselves. */
export const useMobilePageCardContextOptional = () => useContext(PageCards);

/**
 * The card whose content stands on the page. It follows the active one as soon as its content is
 * ready, so that a tapped chip answers at once, however much there is to draw. Undefined where all
 * blocks show.
 */
export const ShownCard = createContext<string | null | undefined>(undefined);
