import { Linking } from 'react-native';
import { secureGet, secureSet } from './secureStorage';

// In the keystore, because such a link can carry a token.
const HANDLED_LINK = 'mobile-handled-launch-link';

let isForgotten = false;

/** The link that started the app. */
export const launchLink = (): Promise<string | null> | null =>
  isForgotten ? null : Linking.getInitialURL();

/**
 * The link has done its work. The system goes on naming it: as long as the app runs, and again when
 * the user comes back to an app that was stopped in the background.
 */
export function forgetLaunchLink() {
  launchLink()
    ?.then((link) => (link ? secureSet(HANDLED_LINK, link) : undefined))
    .catch(() => {});
  isForgotten = true;
}

/** The link that started the app, unless it did its work in an earlier run. */
export async function newLaunchLink(): Promise<string | null> {
  const link = await launchLink();
  return link && link === (await secureGet(HANDLED_LINK).catch(() => null)) ? null : link;
}
