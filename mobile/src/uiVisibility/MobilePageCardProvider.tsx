import { type ReactNode, useDeferredValue, useEffect, useEffectEvent, useState } from 'react';
import { deviceGet, deviceKnown, deviceSet } from '@/platform/deviceStorage';
import {
  listVisiblePageBlocks,
  mobilePageCardStorageKey,
  type PageKey,
  resolveActiveBlockId,
} from '@/uiPreferences';
import { PageCards, ShownCard } from './pageCardContext';
import { useShownInterface } from './useUiVisibility';

export type PageCardProviderProps = {
  pageKey: PageKey;
  enabled: boolean;
  /**
   * Blocks that the screen does not fill for this user. They keep their chips, but the page does
   * not open on them.
   */
  emptyBlocks?: readonly string[];
  /** Blocks that this user may not see: they get no chip. */
  absentBlocks?: readonly string[];
  children: ReactNode;
};

/** Remembered from an earlier visit, or chosen during this one. */
type Choice = { blockId: string | null; isRemembered: boolean };

/** Provides the cards of a page and the active one, which is stored on the device per page. */
export function MobilePageCardProvider({
  pageKey,
  enabled,
  emptyBlocks = [],
  absentBlocks = [],
  children,
}: PageCardProviderProps) {
  const { catalog, preferences } = useShownInterface();
  const [choice, setChoice] = useState<Choice | null>(() => {
    const blockId = deviceKnown(mobilePageCardStorageKey(pageKey));
    return blockId === undefined ? null : { blockId, isRemembered: true };
  });
  // Also empty while the profile loads, so the stored choice is not replaced before then.
  const visibleBlocks = listVisiblePageBlocks(pageKey, catalog.pages, preferences).filter(
    ({ blockId }) => !absentBlocks.includes(blockId),
  );
  const isVisible = (id: string | null) => visibleBlocks.some((block) => block.blockId === id);

  const filled = visibleBlocks.filter((block) => !emptyBlocks.includes(block.blockId));

  let activeBlockId: string | null = null;
  if (enabled && choice) {
    activeBlockId =
      !choice.isRemembered && isVisible(choice.blockId)
        ? choice.blockId
        : resolveActiveBlockId(filled.length > 0 ? filled : visibleBlocks, choice.blockId);
  }

  // When the chosen card is hidden or its right is lost, its replacement is stored instead.
  const replacement = choice?.blockId && !isVisible(choice.blockId) ? activeBlockId : null;

  const setActiveBlockId = (blockId: string) => {
    if (!isVisible(blockId)) return;
    setChoice({ blockId, isRemembered: false });
    if (enabled) void deviceSet(mobilePageCardStorageKey(pageKey), blockId);
  };

  useEffect(() => {
    if (!enabled) return;
    let isCurrent = true;
    void deviceGet(mobilePageCardStorageKey(pageKey)).then((blockId) => {
      // A choice made during the storage read wins.
      if (isCurrent) setChoice((chosen) => chosen ?? { blockId, isRemembered: true });
    });
    return () => {
      isCurrent = false;
    };
  }, [enabled, pageKey]);

  const settleOn = useEffectEvent(setActiveBlockId);
  useEffect(() => {
    if (replacement) settleOn(replacement);
  }, [replacement]);

  // The first card is not deferred, because there is no previous one to keep on screen.
  const shownCard = useDeferredValue(activeBlockId) ?? activeBlockId;

  return (
    <PageCards value={{ enabled, pageKey, activeBlockId, setActiveBlockId, visibleBlocks }}>
      <ShownCard value={enabled ? shownCard : undefined}>{children}</ShownCard>
    </PageCards>
  );
}
