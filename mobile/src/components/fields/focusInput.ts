import { Keyboard, type TextInput } from 'react-native';

type Input = Pick<TextInput, 'isFocused' | 'blur' | 'focus'>;

/**
 * Focuses an input and shows the keyboard. An input keeps the focus when the back button hides the
 * keyboard, and a second focus alone would not bring it back.
 */
export function focusInput(input: Input | null) {
  if (input?.isFocused() && !Keyboard.isVisible()) input.blur();
  input?.focus();
}
