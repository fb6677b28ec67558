import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { AppText } from './AppText';

/** Fills a screen or a preview that has nothing to show yet. */
export function CenteredSpinner({ text = 'Загрузка…' }: { text?: string }) {
  const { colors } = useAppTheme();
  return (
    <View style={styles.box}>
      <ActivityIndicator size="large" color={colors.brand600} />
      <AppText tone="textMuted">{text}</AppText>
    </View>
  );
}

const styles = StyleSheet.create({
  box: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: space.m },
});
