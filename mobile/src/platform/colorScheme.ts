import { Appearance } from 'react-native';

/** Makes Android's own views, such as the date and time dialogs, follow the chosen theme. */
export function setNativeColorScheme(mode: 'light' | 'dark' | 'system') {
  Appearance.setColorScheme(mode === 'system' ? 'unspecified' : mode);
}
