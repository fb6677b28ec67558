import type { LucideIcon } from 'lucide-react-native';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/components/display/AppText';
import { space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import type { ColorTokens } from '@/theme/tokens';

type IconSummaryProps = {
  icon: LucideIcon;
  tone?: keyof ColorTokens;
  title: string;
  caption?: string;
};

/** A chat, a call or a phone line in one or two lines of text beside its icon. */
export function IconSummary({ icon: Icon, tone = 'brand600', title, caption }: IconSummaryProps) {
  const { colors } = useAppTheme();
  return (
    <View style={styles.row}>
      <Icon size={20} color={colors[tone]} strokeWidth={2} />
      <View style={styles.texts}>
        <AppText kind="second" style={styles.title}>
          {title}
        </AppText>
        {caption ? (
          <AppText kind="caption" tone="textMuted">
            {caption}
          </AppText>
        ) : null}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  texts: { flex: 1, gap: 2 },
  title: { fontWeight: '500' },
});
