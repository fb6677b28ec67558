import { type NavigationProp, type ParamListBase, useNavigation } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { AppText } from '@/components/display/AppText';
import type { ModuleRouteKey } from '@/navigation/moduleRoutes';
import { useScreenFocused } from '@/navigation/useScreenFocused';
import { space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { systemAlert } from '@/toast/systemAlert';

type ModuleRedirectProps = {
  to: ModuleRouteKey;
  /** Stands on the screen for the moment until the other one opens. */
  waiting: string;
  title: string;
  text: string;
};

/** In place of a module that the company does not use: opens another one and says why. */
export function ModuleRedirect({ to, waiting, title, text }: ModuleRedirectProps) {
  const { colors } = useAppTheme();
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const isFocused = useScreenFocused();
  const leave = useEffectEvent(() => {
    navigation.reset({ index: 0, routes: [{ name: to }] });
    systemAlert(title, text);
  });
  useEffect(() => {
    if (isFocused) leave();
  }, [isFocused]);
  return (
    <View style={styles.center}>
      <ActivityIndicator color={colors.brand600} />
      <AppText tone="textMuted" style={styles.text}>
        {waiting}
      </AppText>
    </View>
  );
}

const styles = StyleSheet.create({
  center: { flex: 1, justifyContent: 'center', padding: space.xxl, gap: space.m },
  text: { textAlign: 'center' },
});
