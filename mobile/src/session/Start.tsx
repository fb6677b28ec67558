import { type ComponentType, useEffect, useState } from 'react';
import { dropDataWhenSessionChanges } from './dropSessionData';
import { restoreSession } from './restoreSession';

dropDataWhenSessionChanges();
const restored = restoreSession();

/**
 * Asks who is signed in before anything else of the app has been read in, which takes as long as the
 * answer does. So the first thing drawn is the user's own screen, and it is drawn once.
 */
export function Start() {
  const [App, setApp] = useState<ComponentType | null>(null);
  useEffect(() => {
    const app = require('../../App') as typeof import('../../App');
    void restored.then(() => setApp(() => app.App));
  }, []);
  return App && <App />;
}
