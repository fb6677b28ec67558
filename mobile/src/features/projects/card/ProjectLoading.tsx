import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { AppText } from '@/components/display/AppText';
import { space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';

/** Shown while the card's code loads and then while its project does, so that nothing jumps. */
export function ProjectLoading() {
  const { colors } = useAppTheme();
  return (
    <View style={styles.loading}>
      <ActivityIndicator color={colors.brand600} />
      <AppText tone="textMuted">Загрузка…</AppText>
    </View>
  );
}

const styles = StyleSheet.create({
  loading: { alignItems: 'center', gap: space.m, padding: space.xxl },
});
