import * as Sharing from 'expo-sharing';

export const canShareFiles = (): Promise<boolean> => Sharing.isAvailableAsync();

/** Opens the system's share sheet for a file on the device. */
export const openShareSheet = (
  location: string,
  options: { dialogTitle?: string; mimeType?: string },
): Promise<void> => Sharing.shareAsync(location, options);
