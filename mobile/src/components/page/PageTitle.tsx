import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/components/display/AppText';
import { Hint } from '@/components/display/Hint';
import { space } from '@/theme/scale';

type PageTitleProps = { title: string; subtitle?: string; action?: ReactNode };

export function PageTitle({ title, subtitle, action }: PageTitleProps) {
  return (
    <View>
      <View style={styles.row}>
        <AppText kind="pageTitle" accessibilityRole="header" style={styles.title}>
          {title}
        </AppText>
        {action}
      </View>
      {subtitle ? <Hint>{subtitle}</Hint> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: space.s },
  title: { flex: 1 },
});
