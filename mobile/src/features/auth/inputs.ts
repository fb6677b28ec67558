import type { ComponentProps } from 'react';
import type { Field } from '@/components/fields/Field';

type InputProps = Partial<ComponentProps<typeof Field>>;

export const emailInput = {
  onElevated: true,
  label: 'Эл. почта',
  placeholder: 'anna@company.ru',
  keyboardType: 'email-address',
  autoCapitalize: 'none',
  autoCorrect: false,
  autoComplete: 'email',
  textContentType: 'emailAddress',
} as const satisfies InputProps;

export const passwordInput = {
  onElevated: true,
  placeholder: '••••••••',
  secureTextEntry: true,
  autoCapitalize: 'none',
  autoCorrect: false,
} as const satisfies InputProps;

/** Lets a password manager offer a strong one and keep it. */
export const newPasswordInput = {
  ...passwordInput,
  autoComplete: 'new-password',
  textContentType: 'newPassword',
} as const satisfies InputProps;
