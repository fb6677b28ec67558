import { getProposalDocxUrl, getProposalPdfUrl } from '@/api/proposalsApi';
import type { DownloadedFile } from '@/files/useDownload';
import { sendHttp } from '@/lib/http';
import { resolveDownloadUrl } from '@/lib/resolveDownloadUrl';
import { apiBaseUrl } from '@/platform/config';
import { useAuthStore } from '@/session/authStore';

async function fetchFile(fileUrl: string, format: string) {
  const url = new URL(resolveDownloadUrl(fileUrl));
  const { accessToken } = useAuthStore.getState();
  // The file may lie in outside storage, which must never see the session's token.
  const sendsToken = accessToken && url.origin === new URL(apiBaseUrl()).origin;
  const response = await sendHttp(url.href, {
    headers: sendsToken ? { Authorization: `Bearer ${accessToken}` } : {},
    responseType: 'arraybuffer',
  });
  if (!response.ok) throw new Error(`Не удалось загрузить ${format} (${response.status})`);
  return response.arrayBuffer();
}

const baseName = (title = '') => title.replace(/[^\w.А-я-]+/g, '_').slice(0, 80) || 'proposal';

export async function fetchProposalPdf(id: string, title?: string): Promise<DownloadedFile> {
  const { pdfUrl } = await getProposalPdfUrl(id);
  if (!pdfUrl) throw new Error('PDF ещё не сформирован');
  return {
    arrayBuffer: await fetchFile(pdfUrl, 'PDF'),
    filename: `${baseName(title)}.pdf`,
    title: 'Коммерческое предложение',
  };
}

export async function fetchProposalDocx(id: string, title?: string): Promise<DownloadedFile> {
  const { docxUrl } = await getProposalDocxUrl(id);
  if (!docxUrl) throw new Error('DOCX ещё не сформирован');
  return {
    arrayBuffer: await fetchFile(docxUrl, 'DOCX'),
    filename: `${baseName(title)}.docx`,
    title: 'Коммерческое предложение (DOCX)',
  };
}
