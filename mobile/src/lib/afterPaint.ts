import { AppState } from 'react-native';

/** Runs once the screen shows what has just changed: for work that would keep an answer to a tap back. */
export const afterPaint = (run: () => void) => requestAnimationFrame(() => setTimeout(run));

/** In the background no frame comes: what waited for one would stand still until the user is back. */
export const painted = () =>
  AppState.currentState === 'background'
    ? Promise.resolve()
    : new Promise<void>((resolve) => afterPaint(resolve));

/** For a query that what is being drawn at the moment need not wait for. */
export const askWhenPainted =
  <T>(ask: () => Promise<T>) =>
  () =>
    painted().then(ask);
