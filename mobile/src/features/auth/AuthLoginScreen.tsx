import { useEffect, useRef, useState } from 'react';
import { ActivityIndicator, Text, type TextInput, View } from 'react-native';
import { Field } from '@/components/fields/Field';
import { useAction } from '@/data/useAction';
import { appDisplayName } from '@/platform/config';
import { useAuthStore } from '@/session/authStore';
import { useAppTheme } from '@/theme/ThemeProvider';
import { AuthBanner } from './AuthBanner';
import { AuthCard } from './AuthCard';
import { AuthLink } from './AuthLink';
import { AuthPrimaryButton } from './AuthPrimaryButton';
import { AuthScreenLayout } from './AuthScreenLayout';
import { type AuthApiErrorInfo, type AuthCompanyChoice, parseAuthApiError } from './authErrors';
import type { AuthScreenProps } from './authRoutes';
import { authScreenStyles } from './authScreenStyles';
import { CompanySheet } from './CompanySheet';
import { emailInput, passwordInput } from './inputs';
import { forgetSignInNotice, readSignInNotice, signIn } from './signIn';

export function AuthLoginScreen({ navigation, route }: AuthScreenProps<'login'>) {
  const { colors } = useAppTheme();
  const styles = authScreenStyles(colors);
  const loading = useAuthStore((session) => session.loading);
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');
  const [companies, setCompanies] = useState<AuthCompanyChoice[]>([]);
  const [notice, setNotice] = useState(readSignInNotice);
  const passwordField = useRef<TextInput>(null);

  useEffect(() => {
    forgetSignInNotice();
    void useAuthStore.getState().hydrate();
  }, []);

  const attempt = useAction(
    (companyId: string | undefined) => {
      setNotice('');
      setCompanies([]);
      return signIn(email.trim(), password, companyId);
    },
    { report: 'none', errorText: failureText },
  );
  const start = (companyId?: string) =>
    // Outside the action, or the failure would come up again as a toast over the next screen.
    attempt.mutateAsync(companyId).catch((error: unknown) => {
      const failure = parseAuthApiError(error);
      if (needsCompany(failure)) setCompanies(failure.companies ?? []);
      if (needsVerification(failure) && navigation.isFocused()) {
        navigation.navigate('checkEmail', { email: email.trim() });
      }
    });
  const canSubmit = email.trim() !== '' && password !== '' && !attempt.isPending;
  const submit = () => {
    if (canSubmit) void start();
  };

  if (loading) {
    return (
      <AuthScreenLayout centered>
        <ActivityIndicator size="large" color={colors.brand500} accessibilityLabel="Загрузка" />
      </AuthScreenLayout>
    );
  }
  return (
    <AuthScreenLayout relaxedTop>
      <View style={styles.hero}>
        <View style={styles.brandMark}>
          <Text style={styles.brandMarkText}>AI</Text>
        </View>
        <Text accessibilityRole="header" style={styles.displayTitle}>
          {appDisplayName()}
        </Text>
        <Text style={styles.heroSubtitle}>Вход в аккаунт</Text>
      </View>
      <AuthCard>
        <View style={styles.linkRow}>
          <Text style={styles.cardLead}>Нет аккаунта?</Text>
          <AuthLink title="Регистрация" onPress={() => navigation.navigate('register', {})} />
        </View>
        {/* Compared with true, because a deep link passes strings and must not show this banner. */}
        {route.params?.resetSuccess === true && (
          <AuthBanner tone="info" text="Пароль успешно изменён. Теперь войдите с новым паролем." />
        )}
        <Field {...emailInput} value={email} onChangeText={setEmail} next={passwordField} />
        <Field
          {...passwordInput}
          ref={passwordField}
          label="Пароль"
          autoComplete="current-password"
          textContentType="password"
          value={password}
          onChangeText={setPassword}
          returnKeyType="go"
          onSubmitEditing={submit}
        />
        <View style={styles.forgotRow}>
          <AuthLink title="Забыли пароль?" onPress={() => navigation.navigate('forgotPassword')} />
        </View>
        <AuthBanner text={attempt.error ?? notice} />
        <AuthPrimaryButton
          title="Войти"
          loadingTitle={attempt.isPending ? 'Входим…' : undefined}
          disabled={!canSubmit}
          onPress={submit}
        />
      </AuthCard>
      <CompanySheet
        companies={companies}
        onChoose={(companyId) => void start(companyId)}
        onClose={() => setCompanies([])}
      />
    </AuthScreenLayout>
  );
}

const needsCompany = ({ code }: AuthApiErrorInfo) => code === 'AUTH_COMPANY_SELECTION_REQUIRED';
const needsVerification = ({ code }: AuthApiErrorInfo) => code === 'AUTH_EMAIL_NOT_VERIFIED';

function failureText(error: unknown) {
  const failure = parseAuthApiError(error);
  if (needsCompany(failure)) {
    return failure.companies
      ? 'Выберите компанию для входа.'
      : 'У вашей учётной записи несколько компаний. Войдите через веб и выберите компанию.';
  }
  if (needsVerification(failure)) return 'Подтвердите email по ссылке из письма.';
  return failure.message || 'Не удалось выполнить вход. Проверьте данные и адрес сервера API.';
}
