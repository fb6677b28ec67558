import { getEmailAttachmentDownloadUrl } from '@/api/companyMailApi';
import { saveAndShareArrayBuffer, tellNotOpened } from '@/files/fileShare';
import { sendHttp } from '@/lib/http';
import { resolveBackendUrl } from '@/lib/resolveBackendUrl';
import { watchScreen } from '@/navigation/watchScreen';

export async function downloadEmailAttachment(emailId: string, attachmentId: string) {
  const hasLeft = watchScreen();
  const link = await getEmailAttachmentDownloadUrl(emailId, attachmentId);
  // The link may lead to another host, so the session's token is not sent.
  const response = await sendHttp(resolveBackendUrl(link.url.trim()), {
    responseType: 'arraybuffer',
  });
  if (!response.ok) throw new Error(`Не удалось скачать вложение (${response.status})`);
  if (hasLeft()) return tellNotOpened();
  const fileName = link.filename?.trim() || 'file';
  await saveAndShareArrayBuffer(response.arrayBuffer(), fileName, fileName);
}
