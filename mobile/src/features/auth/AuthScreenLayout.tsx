import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AppScrollView } from '@/components/layout/AppScrollView';
import { useKeyboardBottomInset } from '@/components/layout/useKeyboardBottomInset';
import { space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';

type AuthScreenLayoutProps = {
  children: ReactNode;
  /** Adds padding above the content. */
  relaxedTop?: boolean;
  /** For screens under the stack's header, which keeps clear of the status bar itself. */
  omitSafeArea?: boolean;
  /** In the middle of the screen while there is room. */
  centered?: boolean;
};

/** The layout of every signed-out screen. */
export function AuthScreenLayout({
  children,
  relaxedTop,
  omitSafeArea,
  centered,
}: AuthScreenLayoutProps) {
  const { colors, isDark } = useAppTheme();
  const insets = useSafeAreaInsets();
  const { bottomInset: keyboard } = useKeyboardBottomInset();
  const edges = {
    paddingTop: omitSafeArea ? 0 : insets.top,
    paddingLeft: insets.left,
    paddingRight: insets.right,
    // The gesture bar stays free under a header too, or it would lie on the card's last link.
    paddingBottom: insets.bottom + keyboard,
  };
  return (
    <View style={[styles.screen, { backgroundColor: colors.appCanvasBg }, edges]}>
      <LinearGradient
        pointerEvents="none"
        style={StyleSheet.absoluteFill}
        colors={isDark ? DARK_WASH : [colors.accentSoft, colors.accentSofter, colors.appCanvasBg]}
        locations={[0, 0.25, 0.55]}
        start={{ x: 0, y: 0 }}
        end={{ x: 0.6, y: 1 }}
      />
      {omitSafeArea && (
        // The gradient starts in the header's colour, so that no edge shows between them.
        <LinearGradient
          pointerEvents="none"
          style={styles.headerFade}
          colors={[colors.appCanvasBg, `${colors.appCanvasBg}00`]}
        />
      )}
      <AppScrollView
        style={relaxedTop && styles.relaxed}
        contentContainerStyle={[styles.content, centered && styles.centered]}
      >
        {children}
      </AppScrollView>
    </View>
  );
}

const DARK_WASH = [
  'rgba(90, 140, 210, 0.38)',
  'rgba(90, 140, 210, 0.16)',
  'rgba(90, 140, 210, 0)',
] as const;

const styles = StyleSheet.create({
  screen: { flex: 1 },
  headerFade: { position: 'absolute', top: 0, left: 0, right: 0, height: 160 },
  relaxed: { marginTop: space.xs },
  content: { flexGrow: 1, gap: space.l, padding: space.l, paddingBottom: space.xxl },
  centered: { justifyContent: 'center' },
});
