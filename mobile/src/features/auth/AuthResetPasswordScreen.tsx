import { useRef, useState } from 'react';
import type { TextInput } from 'react-native';
import { mobileResetPassword } from '@/api/authApi';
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
import { NewPasswordFields } from './NewPasswordFields';

const SHORTEST_PASSWORD = 8;

export function AuthResetPasswordScreen({ navigation, route }: AuthScreenProps<'resetPassword'>) {
  const [token, setToken] = useState(() => trimmedText(route.params?.token));
  const [password, setPassword] = useState('');
  const [repeat, setRepeat] = useState('');
  const passwordField = useRef<TextInput>(null);

  const request = useAction(async () => {
    await mobileResetPassword(token.trim(), password);
    // A new sign-in screen: the one below may still show the attempt with the forgotten password.
    // Whoever has gone there meanwhile may be typing.
    if (navigation.isFocused()) {
      navigation.reset({ routes: [{ name: 'login', params: { resetSuccess: true } }] });
    }
  }, IN_BANNER);
  const hasToken = token.trim() !== '';
  const canSubmit =
    hasToken && password.length >= SHORTEST_PASSWORD && password === repeat && !request.isPending;
  const submit = () => {
    if (canSubmit) request.mutate();
  };

  return (
    <AuthScreenLayout omitSafeArea centered>
      <AuthCard
        title="Новый пароль"
        lead="Укажите новый пароль для входа в аккаунт."
        footer={
          <AuthLink title="Вернуться ко входу" onPress={() => navigation.popTo('login', {})} />
        }
      >
        {!hasToken && (
          <AuthBanner text="Вставьте токен из письма (или откройте ссылку из письма в браузере)." />
        )}
        <Field
          onElevated
          label="Токен из письма"
          placeholder="Вставьте токен"
          autoCapitalize="none"
          autoCorrect={false}
          autoComplete="off"
          value={token}
          onChangeText={setToken}
          next={passwordField}
        />
        <NewPasswordFields
          ref={passwordField}
          label="Новый пароль (не менее 8 символов)"
          password={password}
          onPasswordChange={setPassword}
          repeat={repeat}
          onRepeatChange={setRepeat}
          returnKeyType="done"
          onSubmitEditing={submit}
        />
        <AuthPrimaryButton
          title="Сохранить новый пароль"
          loadingTitle={request.isPending ? 'Сохраняем…' : undefined}
          disabled={!canSubmit}
          onPress={submit}
        />
        {request.error && <AuthBanner text={request.error} />}
      </AuthCard>
    </AuthScreenLayout>
  );
}
