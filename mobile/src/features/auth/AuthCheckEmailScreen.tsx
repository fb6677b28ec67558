import { useState } from 'react';
import { View } from 'react-native';
import { mobileResendVerification } from '@/api/authApi';
import { useAction } from '@/data/useAction';
import { trimmedText } from '@/format/looseValues';
import { useAppTheme } from '@/theme/ThemeProvider';
import { AuthBanner } from './AuthBanner';
import { AuthCard } from './AuthCard';
import { AuthLink } from './AuthLink';
import { AuthPrimaryButton } from './AuthPrimaryButton';
import { AuthScreenLayout } from './AuthScreenLayout';
import { IN_BANNER } from './authErrors';
import type { AuthScreenProps } from './authRoutes';
import { authScreenStyles } from './authScreenStyles';

export function AuthCheckEmailScreen({ navigation, route }: AuthScreenProps<'checkEmail'>) {
  const { colors } = useAppTheme();
  const styles = authScreenStyles(colors);
  const email = trimmedText(route.params?.email);
  const [resent, setResent] = useState(false);
  const request = useAction(async () => {
    await mobileResendVerification(email);
    setResent(true);
  }, IN_BANNER);

  return (
    <AuthScreenLayout omitSafeArea centered>
      <AuthCard
        title="Проверьте почту"
        lead={`Мы отправили ссылку для подтверждения ${email ? `на ${email}` : 'email'}. Откройте письмо и перейдите по ссылке.`}
      >
        {email !== '' && (
          <AuthPrimaryButton
            title="Отправить письмо ещё раз"
            loadingTitle={request.isPending ? 'Отправляем…' : undefined}
            onPress={() => request.mutate()}
          />
        )}
        {resent && (
          <AuthBanner
            tone="info"
            text="Если аккаунт ожидает подтверждения, мы отправили письмо повторно."
          />
        )}
        {request.error && <AuthBanner text={request.error} />}
        <View style={styles.footerLink}>
          <AuthLink title="Перейти ко входу" onPress={() => navigation.popTo('login', {})} />
        </View>
      </AuthCard>
    </AuthScreenLayout>
  );
}
