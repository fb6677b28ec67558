import { Linking } from 'react-native';

let isForgotten = false;

/** The link that started the app. */
export const launchLink = (): Promise<string | null> | null =>
  isForgotten ? null : Linking.getInitialURL();

/** The system names the link as long as the app runs: after a sign-out it would open again. */
export function forgetLaunchLink() {
  isForgotten = true;
}
