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

type EnterCardsBodyProps = { cards: PageCardContext; children: ReactNode };

/** The page's blocks as tiles; a tap enters one, the back button returns to the tiles. */
export function EnterCardsBody({ cards, children }: EnterCardsBodyProps) {
  const { colors } = useAppTheme();
  const styles = stylesOf(colors);
  const [entered, setEntered] = useState(false);
  const isShown = useContext(ShownCard) === cards.activeBlockId;
  useSectionBack(entered, () => setEntered(false));

  if (entered) {
    return (
      <>
        <Button
          variant="quiet"
          icon={ChevronLeft}
          title="Все разделы"
          onPress={() => setEntered(false)}
        />
        {isShown && children}
      </>
    );
  }
  return (
    <View style={styles.grid}>
      {cards.visibleBlocks.map((block) => (
        <Pressable
          key={block.blockId}
          accessibilityRole="button"
          onPress={() => {
            cards.setActiveBlockId(block.blockId);
            setEntered(true);
          }}
          style={({ pressed }) => [styles.tile, pressed && styles.pressed]}
        >
          <AppText kind="strong">{blockStripLabel(block)}</AppText>
        </Pressable>
      ))}
    </View>
  );
}

const stylesOf = themedStyles((colors) => ({
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: space.m },
  tile: {
    flexBasis: '45%',
    flexGrow: 1,
    minHeight: 76,
    justifyContent: 'center',
    padding: space.l,
    borderRadius: radius.card,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.cardSurface,
  },
  pressed: { backgroundColor: colors.accentSoft, borderColor: colors.brand600 },
}));
