import { useRoute } from '@react-navigation/native';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/components/display/AppText';
import { EmptyState } from '@/components/lists/ListState';
import { space } from '@/theme/scale';
import { menuRouteIcon } from './MenuRouteIcon';
import { moduleRoutes } from './moduleRoutes';

/** Stands for a module that the app does not have yet. */
export function UnbuiltModuleScreen() {
  const { name } = useRoute();
  const label = moduleRoutes.find((route) => route.key === name)?.label ?? name;
  return (
    <View style={styles.page}>
      <AppText kind="pageTitle" accessibilityRole="header">
        {label}
      </AppText>
      <EmptyState icon={menuRouteIcon(name)} text="Раздел скоро появится в приложении." />
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1, padding: space.l, gap: space.xxl } });
