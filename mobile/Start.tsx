import * as SplashScreen from 'expo-splash-screen';
import { type ComponentType, useEffect, useState } from 'react';
import { dropDataWhenSessionChanges } from './src/session/dropSessionData';
import { restoreSession } from './src/session/restoreSession';
import { loadThemeMode } from './src/theme/ThemeProvider';

dropDataWhenSessionChanges();
const ready = Promise.all([restoreSession(), loadThemeMode()]);
void SplashScreen.preventAutoHideAsync();

/**
 * Asks who is signed in before anything else of the app has been read in, which takes as long as the
 * answer does. So the first thing drawn is the user's own screen, and it is drawn once.
 */
export function Start() {
  const [App, setApp] = useState<ComponentType | null>(null);
  useEffect(() => {
    const app = require('./App') as typeof import('./App');
    void ready.then(() => setApp(() => app.App));
  }, []);
  useEffect(() => {
    if (App) SplashScreen.hide();
  }, [App]);
  return App && <App />;
}
