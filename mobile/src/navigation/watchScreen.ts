import { rootNavigationRef } from './rootNavigation';

const screenKey = () =>
  rootNavigationRef.isReady() ? rootNavigationRef.getCurrentRoute()?.key : undefined;

/**
 * For an action that opens something at its end. Called at its start; the result tells whether the
 * user has gone on to another screen since, where it would cover what they do by now.
 */
export function watchScreen() {
  const started = screenKey();
  return () => screenKey() !== started;
}
