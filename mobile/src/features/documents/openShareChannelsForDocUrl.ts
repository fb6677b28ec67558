import { Linking } from 'react-native';
import { openExternalLink } from '@/platform/externalLink';
import { notifyInfo } from '@/toast';

/** Offers a link that is already on the clipboard to the messenger, else to the mail app. */
export async function openShareChannelsForDocUrl(url: string, title: string) {
  const message = encodeURIComponent(`${title}\n${url}`);
  try {
    await Linking.openURL(`whatsapp://send?text=${message}`);
  } catch {
    const isOpened = await openExternalLink(
      `mailto:?subject=${encodeURIComponent(title)}&body=${message}`,
    );
    if (!isOpened) notifyInfo('Вставьте ссылку вручную — она уже в буфере обмена');
  }
}
