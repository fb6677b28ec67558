import CircleAlert from 'lucide-react-native/icons/circle-alert';
import CircleCheck from 'lucide-react-native/icons/circle-check';
import Info from 'lucide-react-native/icons/info';
import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { radius, space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { AppText } from './AppText';

const TONES = {
  info: { Icon: Info, accent: 'brand600', fill: 'accentSofter', border: 'border' },
  success: { Icon: CircleCheck, accent: 'successText', fill: 'successBg', border: 'successBorder' },
  warning: {
    Icon: TriangleAlert,
    accent: 'warningText',
    fill: 'warningBg',
    border: 'warningBorder',
  },
  error: { Icon: CircleAlert, accent: 'dangerText', fill: 'dangerBg', border: 'dangerBorder' },
} as const;

type NoticeProps = {
  tone?: keyof typeof TONES;
  title?: string;
  text?: string | null;
  /** Buttons or further lines under the text. */
  children?: ReactNode;
};

/** A message in a tinted box. Without content it renders nothing, so `text={error}` is enough. */
export function Notice({ tone = 'info', title, text, children }: NoticeProps) {
  const { colors } = useAppTheme();
  if (!title && !text && !children) return null;
  const { Icon, accent, fill, border } = TONES[tone];
  return (
    <View
      accessibilityLiveRegion={tone === 'error' ? 'polite' : 'none'}
      style={[styles.box, { backgroundColor: colors[fill], borderColor: colors[border] }]}
    >
      <View style={styles.icon}>
        <Icon size={18} color={colors[accent]} strokeWidth={2} />
      </View>
      <View style={styles.body}>
        {title ? (
          <AppText kind="second" tone={accent} style={styles.title}>
            {title}
          </AppText>
        ) : null}
        {text ? <AppText kind="second">{text}</AppText> : null}
        {children}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  box: {
    flexDirection: 'row',
    gap: space.s,
    padding: space.m,
    borderRadius: radius.field,
    borderWidth: 1,
  },
  icon: { paddingTop: 1 },
  body: { flex: 1, gap: space.xs },
  title: { fontWeight: '700' },
});
