import ArrowLeft from 'lucide-react-native/icons/arrow-left';
import X from 'lucide-react-native/icons/x';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { IconButton } from '@/components/controls/IconButton';
import { AppText } from '@/components/display/AppText';
import { control, space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';

type ModalBarProps = {
  title: string;
  subtitle?: string;
  onClose?: () => void;
  /** Shows a back arrow at the left instead of the close button, for a modal that is one step. */
  back?: boolean;
  /** Between the title and the close button. */
  children?: ReactNode;
};

/** The title bar of a full-screen modal. */
export function ModalBar({ title, subtitle, onClose, back, children }: ModalBarProps) {
  const { colors } = useAppTheme();
  const styles = stylesOf(colors);
  const close = onClose && (
    <IconButton
      icon={back ? ArrowLeft : X}
      label={back ? 'Назад' : 'Закрыть'}
      tone="text"
      onPress={onClose}
    />
  );
  return (
    <View style={[styles.bar, back && onClose && styles.withBack]}>
      {back && close}
      <View style={styles.texts}>
        <AppText kind="cardTitle" accessibilityRole="header" numberOfLines={subtitle ? 1 : 2}>
          {title}
        </AppText>
        {subtitle ? (
          <AppText kind="caption" tone="textMuted" numberOfLines={1}>
            {subtitle}
          </AppText>
        ) : null}
      </View>
      {/* A button aligns itself to the top, and the title may have two lines. */}
      {children ? <View style={styles.actions}>{children}</View> : null}
      {!back && close}
    </View>
  );
}

const stylesOf = themedStyles((colors) => ({
  bar: {
    minHeight: control.main,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.xs,
    paddingLeft: space.l,
    paddingRight: space.s,
    paddingVertical: space.xs,
    borderBottomWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.headerSurface,
  },
  withBack: { paddingLeft: space.xs },
  texts: { flex: 1 },
  actions: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
}));
