import type { ComponentProps } from 'react';
import { Field } from './Field';

/**
 * A masked field for another service's password, token or key. Autofill is off, or the phone would
 * offer the user's own sign-in password here.
 */
export const SecretField = (props: ComponentProps<typeof Field>) => (
  <Field
    {...props}
    secureTextEntry
    autoCapitalize="none"
    autoCorrect={false}
    autoComplete="off"
    importantForAutofill="no"
  />
);
