import { getEmailAttachmentDownloadUrl } from '@/api/companyMailApi';
import type { DownloadedFile } from '@/files/useDownload';
import { sendHttp } from '@/lib/http';
import { resolveDownloadUrl } from '@/lib/resolveDownloadUrl';

export async function downloadEmailAttachment(
  emailId: string,
  attachmentId: string,
): Promise<DownloadedFile> {
  const { url, filename } = await getEmailAttachmentDownloadUrl(emailId, attachmentId);
  // The link may lead to another host, so the session's token is not sent.
  const response = await sendHttp(resolveDownloadUrl(url), { responseType: 'arraybuffer' });
  if (!response.ok) throw new Error(`Не удалось скачать вложение (${response.status})`);
  const name = filename?.trim() || 'file';
  return { arrayBuffer: response.arrayBuffer(), filename: name, title: name };
}
