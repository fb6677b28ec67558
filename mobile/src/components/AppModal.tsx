import { type ReactNode, useEffect, useRef } from 'react';
import {
  KeyboardAvoidingView,
  Modal,
  Pressable,
  type StyleProp,
  View,
  type ViewStyle,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useScreenInFront } from '../navigation/useScreenInFront';
import { radius, space } from '../theme/scale';
import { useAppTheme } from '../theme/ThemeProvider';
import { themedStyles } from '../theme/themedStyles';
import { ToastBubble } from '../toast/ToastBubble';
import { useWindow } from './windows';

type AppModalProps = {
  visible: boolean;
  /** The system's back button, Escape and a tap beside a dialog or sheet. */
  onClose: () => void;
  /** "full" covers the screen, "dialog" is a card in the middle, "sheet" rises from the bottom. */
  variant?: 'full' | 'dialog' | 'sheet';
  animation?: 'none' | 'fade' | 'slide';
  /** What a screen reader says for the window. */
  label?: string;
  /** Behind a full-screen window, also under the status bar; the canvas where nothing is said. */
  windowColor?: string;
  /** Of the card; for "full", of the area inside the safe edges. */
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
};

// The key or press that opened a window may still be on its way when the window listens.
const DEAF_MS = 250;

/**
 * Every modal, sheet and full-screen card. It is mounted only while visible and gone while another
 * screen covers its own, so what the user types belongs into the screen's record, not in here.
 */
export function AppModal({ visible, ...window }: AppModalProps) {
  const inFront = useScreenInFront();
  const { isShown, isTop } = useWindow(visible, inFront);
  return isShown ? <OpenWindow isTop={isTop} {...window} /> : null;
}

function OpenWindow({
  onClose,
  variant = 'full',
  animation = variant === 'sheet' ? 'slide' : 'fade',
  label,
  windowColor,
  style,
  children,
  isTop,
}: Omit<AppModalProps, 'visible'> & { isTop: boolean }) {
  const { colors, isDark } = useAppTheme();
  const insets = useSafeAreaInsets();
  const openedAt = useRef(0);
  useEffect(() => {
    openedAt.current = Date.now();
  }, []);
  const styles = stylesOf(colors);
  const isFull = variant === 'full';
  const edges = {
    paddingTop: insets.top,
    paddingBottom: insets.bottom,
    paddingLeft: insets.left,
    paddingRight: insets.right,
  };

  return (
    <Modal
      visible
      transparent
      statusBarTranslucent
      navigationBarTranslucent
      animationType={animation}
      onRequestClose={() => {
        if (Date.now() - openedAt.current > DEAF_MS) onClose();
      }}
    >
      <KeyboardAvoidingView
        behavior="padding"
        style={[
          styles.window,
          isFull ? styles.full : styles[variant],
          isFull && windowColor ? { backgroundColor: windowColor } : null,
          edges,
        ]}
      >
        {isFull ? (
          <View accessibilityViewIsModal aria-label={label} style={[styles.fill, style]}>
            {children}
          </View>
        ) : (
          <>
            <Pressable
              accessibilityLabel="Закрыть"
              tabIndex={-1}
              style={[styles.backdrop, isDark && styles.darkBackdrop]}
              onPress={onClose}
            />
            <View
              accessibilityViewIsModal
              aria-label={label}
              style={[styles.card, variant === 'sheet' && styles.sheetCard, style]}
            >
              {children}
            </View>
          </>
        )}
      </KeyboardAvoidingView>
      {isTop && <ToastBubble />}
    </Modal>
  );
}

const stylesOf = themedStyles((colors) => ({
  window: { flex: 1 },
  fill: { flex: 1 },
  full: { backgroundColor: colors.appCanvasBg },
  dialog: { justifyContent: 'center', alignItems: 'center' },
  sheet: { justifyContent: 'flex-end' },
  backdrop: { position: 'absolute', inset: 0, backgroundColor: 'rgba(15, 23, 42, 0.42)' },
  darkBackdrop: { backgroundColor: 'rgba(0, 0, 0, 0.75)' },
  card: {
    width: '88%',
    maxWidth: 460,
    maxHeight: '85%',
    padding: space.l,
    borderRadius: radius.sheet,
    backgroundColor: colors.surfaceElevated,
    boxShadow: '0 16px 48px rgba(10, 20, 40, 0.28)',
  },
  sheetCard: {
    width: '100%',
    maxWidth: 640,
    alignSelf: 'center',
    borderBottomLeftRadius: 0,
    borderBottomRightRadius: 0,
  },
}));
