import { type ComponentProps, type RefObject, useRef } from 'react';
import type { TextInput } from 'react-native';
import { Field } from '@/components/fields/Field';
import { newPasswordInput } from './inputs';

type NewPasswordFieldsProps = {
  ref: RefObject<TextInput | null>;
  label: string;
  password: string;
  onPasswordChange: (text: string) => void;
  repeat: string;
  onRepeatChange: (text: string) => void;
} & Pick<ComponentProps<typeof Field>, 'next' | 'returnKeyType' | 'onSubmitEditing'>;

/** A new password and its repetition. `ref` is the first field; the return key's props go to the second. */
export function NewPasswordFields({
  ref,
  label,
  password,
  onPasswordChange,
  repeat,
  onRepeatChange,
  ...returnKey
}: NewPasswordFieldsProps) {
  const repeatField = useRef<TextInput>(null);
  return (
    <>
      <Field
        {...newPasswordInput}
        ref={ref}
        label={label}
        value={password}
        onChangeText={onPasswordChange}
        next={repeatField}
      />
      <Field
        {...newPasswordInput}
        {...returnKey}
        ref={repeatField}
        label="Повторите пароль"
        value={repeat}
        onChangeText={onRepeatChange}
        error={repeat !== '' && repeat !== password && 'Пароли не совпадают'}
      />
    </>
  );
}
