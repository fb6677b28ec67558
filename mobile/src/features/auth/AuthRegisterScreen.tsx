import { useRef, useState } from 'react';
import { Text, type TextInput, View } from 'react-native';
import {
  type AccountResponse,
  mobileRegisterByInvitation,
  mobileSelfRegister,
} from '@/api/authApi';
import { Field } from '@/components/fields/Field';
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
import { ConsentRow } from './ConsentRow';
import { emailInput } from './inputs';
import { NewPasswordFields } from './NewPasswordFields';
import { openNewAccount } from './openNewAccount';

/** An invitation has already reached the address, so only a founder may have to confirm it. */
const isVerified = ({ requiresEmailVerification }: AccountResponse) =>
  requiresEmailVerification !== true;

/** Founds a company, or joins one when an invitation led here. */
export function AuthRegisterScreen({ navigation, route }: AuthScreenProps<'register'>) {
  const { colors } = useAppTheme();
  const styles = authScreenStyles(colors);
  const inviteToken = trimmedText(route.params?.inviteToken);
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');
  const [repeat, setRepeat] = useState('');
  const [name, setName] = useState('');
  const [companyName, setCompanyName] = useState('');
  const [consent, setConsent] = useState(false);
  const [attempted, setAttempted] = useState(false);
  const passwordField = useRef<TextInput>(null);
  const nameField = useRef<TextInput>(null);
  const companyField = useRef<TextInput>(null);

  const registration = useAction(async () => {
    const person = { email: email.trim(), password, name: name.trim() };
    if (inviteToken) {
      return openNewAccount(mobileRegisterByInvitation({ token: inviteToken, ...person }));
    }
    const response = await openNewAccount(
      mobileSelfRegister({ ...person, companyName: companyName.trim() || person.name }),
      isVerified,
    );
    if (!response || isVerified(response)) return;
    // Whoever has gone on to another screen may be typing there.
    if (navigation.isFocused()) {
      navigation.replace('checkEmail', { email: response.email || person.email });
    }
  }, IN_BANNER);

  const complete =
    !registration.isPending &&
    email.trim() !== '' &&
    password !== '' &&
    repeat === password &&
    name.trim() !== '';
  const canSubmit = complete && consent;
  const submit = () => {
    if (!canSubmit) return;
    setAttempted(true);
    registration.mutate();
  };

  return (
    <AuthScreenLayout omitSafeArea>
      <AuthCard
        title={inviteToken ? 'Регистрация по приглашению' : 'Регистрация компании'}
        lead={
          <View style={styles.linkRow}>
            <Text style={styles.cardLead}>Уже есть аккаунт?</Text>
            <AuthLink title="Войти" onPress={() => navigation.popTo('login', {})} />
          </View>
        }
      >
        <Field {...emailInput} value={email} onChangeText={setEmail} next={passwordField} />
        <NewPasswordFields
          ref={passwordField}
          label="Пароль (не менее 8 символов)"
          password={password}
          onPasswordChange={setPassword}
          repeat={repeat}
          onRepeatChange={setRepeat}
          next={nameField}
        />
        <Field
          onElevated
          ref={nameField}
          label="Ваше имя"
          placeholder="Анна Ковалёва"
          autoCapitalize="words"
          autoComplete="name"
          textContentType="name"
          value={name}
          onChangeText={setName}
          next={inviteToken ? undefined : companyField}
          returnKeyType="done"
          onSubmitEditing={submit}
        />
        {!inviteToken && (
          <Field
            onElevated
            ref={companyField}
            label="Название компании"
            placeholder="Моя компания"
            autoComplete="organization"
            textContentType="organizationName"
            value={companyName}
            onChangeText={setCompanyName}
            returnKeyType="done"
            onSubmitEditing={submit}
          />
        )}
        <View>
          <ConsentRow checked={consent} onToggle={() => setConsent(!consent)} />
          {!consent && (complete || attempted) && (
            <Text accessibilityLiveRegion="polite" style={styles.errorText}>
              Для регистрации необходимо подтвердить согласие с документами.
            </Text>
          )}
        </View>
        <AuthPrimaryButton
          title={inviteToken ? 'Принять приглашение' : 'Зарегистрировать компанию'}
          loadingTitle={registration.isPending ? 'Подождите…' : undefined}
          disabled={!canSubmit}
          onPress={submit}
        />
        {registration.error && <AuthBanner text={registration.error} />}
      </AuthCard>
    </AuthScreenLayout>
  );
}
