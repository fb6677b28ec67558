import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { AppScrollView } from '@/components/layout/AppScrollView';
import { AppModal } from '@/components/modals/AppModal';
import { space } from '@/theme/scale';

type Props = { heading: string; onClose: () => void; children: ReactNode };

export function SlideSheet({ heading, onClose, children }: Props) {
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

const styles = StyleSheet.create({
  sheet: { maxHeight: '88%', gap: space.l },
  content: { gap: space.m },
});
