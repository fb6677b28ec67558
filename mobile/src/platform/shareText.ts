import { Share } from 'react-native';

/** Hands a text, not a file, to the system's share sheet. */
export async function shareText(message: string): Promise<void> {
  await Share.share({ message });
}
