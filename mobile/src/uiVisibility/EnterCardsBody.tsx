import type { LucideIcon } from 'lucide-react-native';
import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import { type ReactNode, useContext, useState } from 'react';
import { Pressable, View } from 'react-native';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { radius, space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';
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
  const { colors } = useAppTheme();
  const styles = stylesOf(colors);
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
          <AppText kind="strong" accessibilityRole="header" numberOfLines={2} style={styles.name}>
            {block?.labelRu}
          </AppText>
        </View>
        {isShown && children}
      </>
    );
  }
  const tiles = cards.visibleBlocks.filter(({ blockId }) => !emptyBlocks?.includes(blockId));
  return (
    <View style={styles.grid}>
      {tiles.map((block) => {
        const Icon = tileIcons?.[block.blockId];
        return (
          <Pressable
            key={block.blockId}
            accessibilityRole="button"
            onPress={() => {
              cards.setActiveBlockId(block.blockId);
              setEntered(true);
              onEnter?.();
            }}
            style={({ pressed }) => [styles.tile, pressed && styles.pressed]}
          >
            {Icon && <Icon size={22} color={colors.brand600} strokeWidth={2} />}
            <AppText kind="strong" style={styles.label}>
              {blockStripLabel(block)}
            </AppText>
          </Pressable>
        );
      })}
      {tiles.length % 2 === 1 && <View style={styles.filler} />}
    </View>
  );
}

const stylesOf = themedStyles((colors) => ({
  back: { flexDirection: 'row', alignItems: 'center', gap: space.m, marginVertical: -space.s },
  name: { flex: 1, textAlign: 'right' },
  label: { flex: 1 },
  filler: { flexBasis: '45%', flexGrow: 1 },
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: space.m },
  tile: {
    flexBasis: '45%',
    flexGrow: 1,
    minHeight: 64,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.s,
    padding: space.m,
    borderRadius: radius.card,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.cardSurface,
  },
  pressed: { backgroundColor: colors.accentSoft, borderColor: colors.brand600 },
}));
