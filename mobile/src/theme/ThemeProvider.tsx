import { createContext, type ReactNode, useContext, useEffect, useMemo, useState } from 'react';
import { useColorScheme } from 'react-native';
import { deviceGet, deviceSet } from '../platform/deviceStorage';
import { type ColorTokens, darkTokens, lightTokens } from './tokens';

const THEME_MODES = ['light', 'dark', 'system'] as const;
export type ThemeMode = (typeof THEME_MODES)[number];

export type AppTheme = {
  mode: ThemeMode;
  isDark: boolean;
  colors: ColorTokens;
  setMode: (mode: ThemeMode) => void;
};

const STORAGE_KEY = 'app-theme';
const ThemeContext = createContext<AppTheme | null>(null);

export function ThemeProvider({ children }: { children: ReactNode }) {
  const [mode, setModeState] = useState<ThemeMode>('system');
  const deviceScheme = useColorScheme();
  const isDark = mode === 'system' ? deviceScheme === 'dark' : mode === 'dark';

  useEffect(() => {
    void deviceGet(STORAGE_KEY).then((stored) => {
      const known = THEME_MODES.find((candidate) => candidate === stored);
      if (known) setModeState(known);
    });
  }, []);

  // Every component reads this value: a new identity redraws the whole app.
  const theme = useMemo<AppTheme>(
    () => ({
      mode,
      isDark,
      colors: isDark ? darkTokens : lightTokens,
      setMode: (next) => {
        setModeState(next);
        void deviceSet(STORAGE_KEY, next);
      },
    }),
    [mode, isDark],
  );

  return <ThemeContext.Provider value={theme}>{children}</ThemeContext.Provider>;
}

export function useAppTheme(): AppTheme {
  const theme = useContext(ThemeContext);
  if (!theme) throw new Error('useAppTheme must be used inside ThemeProvider');
  return theme;
}
