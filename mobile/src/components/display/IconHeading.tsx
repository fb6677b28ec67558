import type { LucideIcon } from 'lucide-react-native';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { radius, space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';
import { AppText } from './AppText';

type IconHeadingProps = {
  icon: LucideIcon;
  title: string;
  subtitle?: string;
  /** A status or an amount. */
  right?: ReactNode;
};

/** The first line of a record: an icon on a tile, its name and a second line. */
export function IconHeading({ icon: Icon, title, subtitle, right }: IconHeadingProps) {
  const { colors } = useAppTheme();
  const styles = stylesOf(colors);
  return (
    <View style={styles.row}>
      <View style={styles.tile}>
        <Icon size={20} color={colors.brand600} strokeWidth={2} />
      </View>
      <View style={styles.texts}>
        <AppText kind="strong">{title}</AppText>
        {subtitle ? (
          <AppText kind="second" tone="textMuted">
            {subtitle}
          </AppText>
        ) : null}
      </View>
      {right ? <View>{right}</View> : null}
    </View>
  );
}

const stylesOf = themedStyles((colors) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  tile: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.field,
    backgroundColor: colors.accentSoft,
  },
  texts: { flex: 1 },
}));
