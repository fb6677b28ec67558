import { Keyboard } from 'react-native';
import { focusInput } from './focusInput';

test.each([
  { focused: true, keyboard: false, calls: ['blur', 'focus'] },
  { focused: true, keyboard: true, calls: ['focus'] },
  { focused: false, keyboard: false, calls: ['focus'] },
])('focused: $focused, keyboard shown: $keyboard', ({ focused, keyboard, calls }) => {
  jest.spyOn(Keyboard, 'isVisible').mockReturnValue(keyboard);
  const called: string[] = [];
  focusInput({
    isFocused: () => focused,
    blur: () => called.push('blur'),
    focus: () => called.push('focus'),
  });
  expect(called).toEqual(calls);
});
