import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { isMobileCardPageExcluded } from '@/uiPreferences';
import { EnterCardsBody } from './EnterCardsBody';
import { MobilePageCardProvider, type PageCardProviderProps } from './MobilePageCardProvider';
import { MobilePageCardStrip } from './MobilePageCardStrip';
import { MOBILE_PAGE_CARD_STRIP_GAP_PX } from './mobilePageCardStripLayout';
import { useMobilePageCardContextOptional } from './pageCardContext';

type MobilePageCardShellProps = Omit<PageCardProviderProps, 'enabled'> & {
  enabled?: boolean;
  /** Tiles to enter in place of the strip of chips. */
  enterCards?: boolean;
};

/** The frame of a module screen's sections, each wrapped in a `UiBlock`. */
export function MobilePageCardShell({
  enabled = true,
  enterCards = false,
  children,
  ...page
}: MobilePageCardShellProps) {
  return (
    <MobilePageCardProvider
      key={page.pageKey}
      {...page}
      enabled={enabled && !isMobileCardPageExcluded(page.pageKey)}
    >
      <PageBody enterCards={enterCards}>{children}</PageBody>
    </MobilePageCardProvider>
  );
}

function PageBody({ enterCards, children }: { enterCards: boolean; children: ReactNode }) {
  const cards = useMobilePageCardContextOptional();
  if (!cards?.enabled) return children;
  return (
    <View style={styles.column}>
      {enterCards ? (
        <EnterCardsBody cards={cards}>{children}</EnterCardsBody>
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
