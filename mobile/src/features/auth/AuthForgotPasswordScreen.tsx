import { useState } from 'react';
import { mobileForgotPassword } from '@/api/authApi';
import { Field } from '@/components/fields/Field';
import { useAction } from '@/data/useAction';
import { AuthBanner } from './AuthBanner';
import { AuthCard } from './AuthCard';
import { AuthLink } from './AuthLink';
import { AuthPrimaryButton } from './AuthPrimaryButton';
import { AuthScreenLayout } from './AuthScreenLayout';
import { IN_BANNER } from './authErrors';
import type { AuthScreenProps } from './authRoutes';
import { emailInput } from './inputs';

export function AuthForgotPasswordScreen({ navigation }: AuthScreenProps<'forgotPassword'>) {
  const [email, setEmail] = useState('');
  // Stays true after a later failure, because the first e-mail has been sent anyway.
  const [sent, setSent] = useState(false);
  const request = useAction(async () => {
    await mobileForgotPassword(email.trim());
    setSent(true);
  }, IN_BANNER);
  const canSubmit = email.trim() !== '' && !request.isPending;
  const submit = () => {
    if (canSubmit) request.mutate();
  };

  return (
    <AuthScreenLayout omitSafeArea centered>
      <AuthCard
        title="Восстановление пароля"
        lead="Введите email аккаунта — отправим ссылку для восстановления."
        footer={
          <AuthLink title="Вернуться ко входу" onPress={() => navigation.popTo('login', {})} />
        }
      >
        <Field
          {...emailInput}
          value={email}
          onChangeText={setEmail}
          returnKeyType="send"
          onSubmitEditing={submit}
        />
        <AuthPrimaryButton
          title="Отправить ссылку"
          loadingTitle={request.isPending ? 'Отправляем…' : undefined}
          disabled={!canSubmit}
          onPress={submit}
        />
        {sent && (
          <AuthBanner
            tone="info"
            text="Если аккаунт с таким email существует, мы отправили ссылку для восстановления."
          />
        )}
        {request.error && <AuthBanner text={request.error} />}
      </AuthCard>
    </AuthScreenLayout>
  );
}
