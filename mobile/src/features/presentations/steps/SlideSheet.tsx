import type { ReactNode } from 'react';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { AppScrollView } from '@/components/layout/AppScrollView';
import { AppModal } from '@/components/modals/AppModal';
import { space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';

type Props = { heading: string; onClose: () => void; children: ReactNode };

export function SlideSheet({ heading, onClose, children }: Props) {
  const styles = stylesOf(useAppTheme().colors);
  return (
    <AppModal visible variant="sheet" label={heading} style={styles.sheet} onClose={onClose}>
      <AppScrollView contentContainerStyle={styles.content}>
        <AppText kind="cardTitle" accessibilityRole="header">
          {heading}
        </AppText>
        {children}
      </AppScrollView>
      <Button wide title="Готово" onPress={onClose} />
    </AppModal>
  );
}

const stylesOf = themedStyles((colors) => ({
  // A field would vanish on the dark theme's usual sheet colour.
  sheet: { maxHeight: '88%', gap: space.l, backgroundColor: colors.surface },
  content: { gap: space.m },
}));
