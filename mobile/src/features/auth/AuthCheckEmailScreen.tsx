import { useState } from 'react';
import { mobileResendVerification } from '@/api/authApi';
import { Field } from '@/components/fields/Field';
import { useAction } from '@/data/useAction';
import { trimmedText } from '@/format/looseValues';
import { AuthBanner } from './AuthBanner';
import { AuthCard } from './AuthCard';
import { AuthLink } from './AuthLink';
import { AuthPrimaryButton } from './AuthPrimaryButton';
import { AuthScreenLayout } from './AuthScreenLayout';
import { IN_BANNER } from './authErrors';
import type { AuthScreenProps } from './authRoutes';
import { emailInput } from './inputs';

export function AuthCheckEmailScreen({ navigation, route }: AuthScreenProps<'checkEmail'>) {
  const sentTo = trimmedText(route.params?.email);
  // An expired link doesn't say whose it was.
  const [typed, setTyped] = useState('');
  const email = sentTo || typed.trim();
  const [resent, setResent] = useState(false);
  const request = useAction(async () => {
    await mobileResendVerification(email);
    setResent(true);
  }, IN_BANNER);

  return (
    <AuthScreenLayout omitSafeArea centered>
      <AuthCard
        title="Проверьте почту"
        lead={`Мы отправили ссылку для подтверждения ${sentTo ? `на ${sentTo}` : 'email'}. Откройте письмо и перейдите по ссылке.`}
        footer={<AuthLink title="Перейти ко входу" onPress={() => navigation.popTo('login', {})} />}
      >
        {!sentTo && <Field {...emailInput} value={typed} onChangeText={setTyped} />}
        <AuthPrimaryButton
          title="Отправить письмо ещё раз"
          loadingTitle={request.isPending ? 'Отправляем…' : undefined}
          disabled={!email}
          onPress={() => request.mutate()}
        />
        {resent && (
          <AuthBanner
            tone="info"
            text="Если аккаунт ожидает подтверждения, мы отправили письмо повторно."
          />
        )}
        {request.error && <AuthBanner text={request.error} />}
      </AuthCard>
    </AuthScreenLayout>
  );
}
