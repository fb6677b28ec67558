import { Linking } from 'react-native';

// Most URLs come from messages and documents. Any other scheme could run a script, read a file or
// start an arbitrary app.
const SAFE_SCHEME = /^(https?:\/\/|mailto:|tel:)/i;

/**
 * Opens a URL in the browser, the mail app or the dialer. Returns false for any other kind of URL
 * and when no app handles it. `canOpenURL` is not used: Android hides installed apps from it.
 */
export async function openExternalLink(url: string): Promise<boolean> {
  const trimmed = url.trim();
  if (!SAFE_SCHEME.test(trimmed)) return false;
  try {
    await Linking.openURL(trimmed);
    return true;
  } catch {
    return false;
  }
}
