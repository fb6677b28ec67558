import { requireOptionalNativeModule } from 'expo';
import { Appearance } from 'react-native';

type NavigationBar = { setStyle(buttons: 'light' | 'dark'): Promise<void> };

/** Makes Android's own views, such as the date and time dialogs, follow the chosen theme. */
export function setNativeColorScheme(mode: 'light' | 'dark' | 'system', isDark: boolean) {
  Appearance.setColorScheme(mode === 'system' ? 'unspecified' : mode);
  // The bar is transparent, so its buttons have to stand out from the app's own colour. It can't be
  // reached while the app has no activity; the package's own function leaves that unhandled.
  requireOptionalNativeModule<NavigationBar>('ExpoNavigationBar')
    ?.setStyle(isDark ? 'light' : 'dark')
    .catch(() => {});
}
