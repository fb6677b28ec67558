import { Linking } from 'react-native';

/**
 * Hands an address to the browser, the mail or the phone app; false when the system has none for
 * it. The system is not asked beforehand: it denies apps that it merely hides from this one.
 */
export async function openExternalLink(address: string): Promise<boolean> {
  try {
    await Linking.openURL(address);
    return true;
  } catch {
    return false;
  }
}
