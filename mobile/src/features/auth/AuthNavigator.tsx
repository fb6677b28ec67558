import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { useAppTheme } from '../../theme/ThemeProvider';
import { AuthLoginScreen } from './AuthLoginScreen';
import type { AuthStackParams } from './authRoutes';

const Stack = createNativeStackNavigator<AuthStackParams>();

/** Everything that can be seen without a session. */
export function AuthNavigator() {
  const { colors } = useAppTheme();
  return (
    <Stack.Navigator
      initialRouteName="login"
      screenOptions={{
        headerTitleAlign: 'center',
        headerShadowVisible: false,
        headerBackButtonDisplayMode: 'minimal',
        headerStyle: { backgroundColor: colors.appCanvasBg },
        headerTintColor: colors.brand600,
        headerTitleStyle: { color: colors.text, fontSize: 17, fontWeight: '800' },
        contentStyle: { backgroundColor: colors.appCanvasBg },
      }}
    >
      <Stack.Screen name="login" component={AuthLoginScreen} options={{ headerShown: false }} />
    </Stack.Navigator>
  );
}
