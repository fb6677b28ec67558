import type { TextInputProps } from 'react-native';

export const emailInput = {
  label: 'Эл. почта',
  placeholder: 'anna@company.ru',
  keyboardType: 'email-address',
  autoCapitalize: 'none',
  autoCorrect: false,
  autoComplete: 'email',
  textContentType: 'emailAddress',
} as const satisfies TextInputProps & { label: string };

export const passwordInput = {
  placeholder: '••••••••',
  secureTextEntry: true,
  autoCapitalize: 'none',
  autoCorrect: false,
} as const satisfies TextInputProps;

/** Lets a password manager offer a strong one and keep it. */
export const newPasswordInput = {
  ...passwordInput,
  autoComplete: 'new-password',
  textContentType: 'newPassword',
} as const satisfies TextInputProps;
