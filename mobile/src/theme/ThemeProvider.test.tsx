import { act, renderHook } from '@testing-library/react-native';
import { deviceSet } from '@/platform/deviceStorage';
import { ThemeProvider, useAppTheme } from './ThemeProvider';

test('the buttons of the navigation bar stand out from the chosen theme', async () => {
  const setStyle = jest.fn(async () => {});
  Object.assign(globalThis.expo.modules, { ExpoNavigationBar: { setStyle } });
  await deviceSet('app-theme', 'dark');
  const { result } = renderHook(useAppTheme, { wrapper: ThemeProvider });
  expect(setStyle).toHaveBeenLastCalledWith('light');
  act(() => result.current.setMode('light'));
  expect(setStyle).toHaveBeenLastCalledWith('dark');
});
