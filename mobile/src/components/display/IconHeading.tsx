import type { LucideIcon } from 'lucide-react-native';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { space } from '@/theme/scale';
import { AppText } from './AppText';
import { Hint } from './Hint';
import { IconBadge } from './IconBadge';

type IconHeadingProps = {
  icon: LucideIcon;
  title: string;
  subtitle?: string;
  /** A status or an amount. */
  right?: ReactNode;
};

/** The first line of a record: an icon on a tile, its name and a second line. */
export function IconHeading({ icon, title, subtitle, right }: IconHeadingProps) {
  return (
    <View style={styles.row}>
      <IconBadge icon={icon} />
      <View style={styles.texts}>
        <AppText kind="strong">{title}</AppText>
        {subtitle ? <Hint>{subtitle}</Hint> : null}
      </View>
      {right ? <View>{right}</View> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  texts: { flex: 1 },
});
