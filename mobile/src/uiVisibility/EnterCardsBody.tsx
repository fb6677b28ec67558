import type { LucideIcon } from 'lucide-react-native';
import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import { type ReactNode, useContext, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button } from '@/components/controls/Button';
import { TileGrid } from '@/components/controls/TileGrid';
import { AppText } from '@/components/display/AppText';
import { space } from '@/theme/scale';
import { blockStripLabel } from '@/uiPreferences';
import { type PageCardContext, ShownCard } from './pageCardContext';
import { useSectionBack } from './sectionBackStack';

export type TileOptions = {
  /** By block id. */
  tileIcons?: Readonly<Record<string, LucideIcon>>;
  /** Called when a tile is tapped, so that the page can scroll to its top. */
  onEnter?: () => void;
};

type EnterCardsBodyProps = TileOptions & {
  cards: PageCardContext;
  /** These get no tile. */
  emptyBlocks?: readonly string[];
  children: ReactNode;
};

/** The page's blocks as tiles; a tap enters one, the back button returns to the tiles. */
export function EnterCardsBody({
  cards,
  emptyBlocks,
  tileIcons,
  onEnter,
  children,
}: EnterCardsBodyProps) {
  const [entered, setEntered] = useState(false);
  const isShown = useContext(ShownCard) === cards.activeBlockId;
  useSectionBack(entered, () => setEntered(false));

  if (entered) {
    const block = cards.visibleBlocks.find(({ blockId }) => blockId === cards.activeBlockId);
    return (
      <>
        <View style={styles.back}>
          <Button
            small
            variant="quiet"
            icon={ChevronLeft}
            title="Все разделы"
            onPress={() => setEntered(false)}
          />
          <AppText kind="strong" accessibilityRole="header" style={styles.name}>
            {block?.labelRu}
          </AppText>
        </View>
        {isShown && children}
      </>
    );
  }
  const tiles = cards.visibleBlocks.filter(({ blockId }) => !emptyBlocks?.includes(blockId));
  return (
    <TileGrid
      tiles={tiles.map((block) => ({
        key: block.blockId,
        title: blockStripLabel(block),
        icon: tileIcons?.[block.blockId],
        onPress: () => {
          cards.setActiveBlockId(block.blockId);
          setEntered(true);
          onEnter?.();
        },
      }))}
    />
  );
}

const styles = StyleSheet.create({
  back: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.m,
    marginVertical: -space.s,
    marginLeft: -space.m,
  },
  name: { flex: 1, textAlign: 'right' },
});
