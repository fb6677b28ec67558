import CircleAlert from 'lucide-react-native/icons/circle-alert';
import CircleCheck from 'lucide-react-native/icons/circle-check';
import { Text, View } from 'react-native';
import { useAppTheme } from '@/theme/ThemeProvider';
import { authScreenStyles } from './authScreenStyles';

/** A boxed message inside the card; nothing without a text. */
export function AuthBanner({ text, tone = 'error' }: { text: string; tone?: 'error' | 'info' }) {
  const { colors } = useAppTheme();
  const styles = authScreenStyles(colors);
  if (!text) return null;
  const isError = tone === 'error';
  const Icon = isError ? CircleAlert : CircleCheck;
  return (
    <View
      accessibilityRole={isError ? 'alert' : undefined}
      accessibilityLiveRegion="polite"
      style={[styles.banner, isError ? styles.errorBanner : styles.infoBanner]}
    >
      <View style={styles.bannerIcon}>
        <Icon size={18} color={isError ? colors.dangerText : colors.brand600} strokeWidth={2} />
      </View>
      <Text
        style={[styles.bannerText, { color: isError ? colors.dangerText : colors.textSecondary }]}
      >
        {text}
      </Text>
    </View>
  );
}
