import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { useEffect } from 'react';
import { forgetLaunchLink } from '@/platform/launchLink';
import { font } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { AuthCheckEmailScreen } from './AuthCheckEmailScreen';
import { AuthForgotPasswordScreen } from './AuthForgotPasswordScreen';
import { AuthLoginScreen } from './AuthLoginScreen';
import { AuthRegisterScreen } from './AuthRegisterScreen';
import { AuthResetPasswordScreen } from './AuthResetPasswordScreen';
import { AuthVerifyEmailScreen } from './AuthVerifyEmailScreen';
import type { AuthStackParams } from './authRoutes';

const Stack = createNativeStackNavigator<AuthStackParams>();

/** The signed-out screens. */
export function AuthNavigator() {
  const { colors } = useAppTheme();
  // A session has begun: whatever link led to it has done its work.
  useEffect(() => forgetLaunchLink, []);
  return (
    <Stack.Navigator
      initialRouteName="login"
      screenOptions={{
        headerTitleAlign: 'center',
        headerShadowVisible: false,
        headerBackButtonDisplayMode: 'minimal',
        headerStyle: { backgroundColor: colors.appCanvasBg },
        headerTintColor: colors.brand600,
        headerTitleStyle: {
          color: colors.text,
          fontSize: 17,
          fontWeight: '800',
          // Browsers would choose another one here.
          ...font,
        },
        contentStyle: { backgroundColor: colors.appCanvasBg },
      }}
    >
      <Stack.Screen name="login" component={AuthLoginScreen} options={{ headerShown: false }} />
      <Stack.Screen
        name="register"
        component={AuthRegisterScreen}
        options={{ title: 'Регистрация' }}
      />
      <Stack.Screen
        name="forgotPassword"
        component={AuthForgotPasswordScreen}
        options={{ title: 'Восстановление' }}
      />
      <Stack.Screen
        name="resetPassword"
        component={AuthResetPasswordScreen}
        options={{ title: 'Новый пароль' }}
      />
      <Stack.Screen
        name="checkEmail"
        component={AuthCheckEmailScreen}
        options={{ title: 'Проверьте почту' }}
      />
      <Stack.Screen
        name="verifyEmail"
        component={AuthVerifyEmailScreen}
        options={{ title: 'Подтверждение' }}
      />
    </Stack.Navigator>
  );
}
