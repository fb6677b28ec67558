import { StyleSheet, View } from 'react-native';
import { isMobileCardPageExcluded } from '@/uiPreferences';
import { EnterCardsBody, type TileOptions } from './EnterCardsBody';
import { MobilePageCardProvider, type PageCardProviderProps } from './MobilePageCardProvider';
import { MobilePageCardStrip } from './MobilePageCardStrip';
import { MOBILE_PAGE_CARD_STRIP_GAP_PX } from './mobilePageCardStripLayout';
import { useMobilePageCardContextOptional } from './pageCardContext';

type MobilePageCardShellProps = Omit<PageCardProviderProps, 'enabled'> &
  TileOptions & {
    enabled?: boolean;
    /** Tiles to enter in place of the strip of chips. */
    enterCards?: boolean;
  };

/** The frame of a module screen's sections, each wrapped in a `UiBlock`. */
export function MobilePageCardShell({
  enabled = true,
  enterCards = false,
  tileIcons,
  onEnter,
  children,
  ...page
}: MobilePageCardShellProps) {
  return (
    <MobilePageCardProvider
      key={page.pageKey}
      {...page}
      enabled={enabled && !isMobileCardPageExcluded(page.pageKey)}
    >
      <PageBody
        enterCards={enterCards}
        emptyBlocks={page.emptyBlocks}
        tileIcons={tileIcons}
        onEnter={onEnter}
      >
        {children}
      </PageBody>
    </MobilePageCardProvider>
  );
}

type PageBodyProps = Omit<MobilePageCardShellProps, 'pageKey' | 'enabled'>;

function PageBody({ enterCards, children, ...tiles }: PageBodyProps) {
  const cards = useMobilePageCardContextOptional();
  if (!cards?.enabled) return children;
  return (
    <View style={styles.column}>
      {enterCards ? (
        <EnterCardsBody cards={cards} {...tiles}>
          {children}
        </EnterCardsBody>
      ) : (
        <>
          <MobilePageCardStrip />
          {children}
        </>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  column: { width: '100%', gap: MOBILE_PAGE_CARD_STRIP_GAP_PX },
});
