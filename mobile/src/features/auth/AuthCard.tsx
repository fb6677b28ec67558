import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { radius, space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';
import { authScreenStyles } from './authScreenStyles';

type AuthCardProps = {
  title?: string;
  /** An instruction, a progress text or a link under the title. */
  lead?: ReactNode;
  children: ReactNode;
  /** Links to other screens. */
  footer?: ReactNode;
};

/** Holds a form under a stripe in the brand's blues. */
export function AuthCard({ title, lead, children, footer }: AuthCardProps) {
  const { colors, isDark } = useAppTheme();
  const styles = stylesOf(colors);
  const shared = authScreenStyles(colors);
  return (
    <View style={[styles.card, isDark ? styles.darkShadow : styles.lightShadow]}>
      <View style={styles.clip}>
        <LinearGradient
          style={styles.stripe}
          colors={
            isDark
              ? [colors.brand400, colors.brand600, colors.brand500]
              : [colors.brand400, colors.brand500, colors.brand700]
          }
          start={{ x: 0, y: 0 }}
          end={{ x: 1, y: 0 }}
        />
        <View style={styles.body}>
          {title && (
            <View style={styles.head}>
              <Text accessibilityRole="header" style={styles.title}>
                {title}
              </Text>
              {typeof lead === 'string' ? (
                <Text accessibilityLiveRegion="polite" style={shared.cardLead}>
                  {lead}
                </Text>
              ) : (
                lead
              )}
            </View>
          )}
          {children}
          {footer && <View style={styles.footer}>{footer}</View>}
        </View>
      </View>
    </View>
  );
}

const stylesOf = themedStyles((colors) => ({
  card: {
    width: '100%',
    maxWidth: 420,
    alignSelf: 'center',
    borderRadius: radius.card,
  },
  lightShadow: { boxShadow: '0 10px 32px rgba(25, 52, 83, 0.14)' },
  darkShadow: { boxShadow: '0 12px 36px rgba(0, 0, 0, 0.5)' },
  // A separate view, because clipping the stripe would clip the shadow too.
  clip: {
    overflow: 'hidden',
    borderRadius: radius.card,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surfaceElevated,
  },
  stripe: { height: 3 },
  body: { padding: space.xl, gap: space.l },
  head: { gap: space.xs },
  title: { fontSize: 20, lineHeight: 26, fontWeight: '700', color: colors.text },
  footer: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'center',
    marginVertical: -space.s,
  },
}));
