import { getProposalDocxUrl, getProposalPdfUrl } from '@/api/proposalsApi';
import { saveAndShareArrayBuffer, tellNotOpened } from '@/files/fileShare';
import { sendHttp } from '@/lib/http';
import { resolveBackendUrl } from '@/lib/resolveBackendUrl';
import { watchScreen } from '@/navigation/watchScreen';
import { apiBaseUrl } from '@/platform/config';
import { useAuthStore } from '@/session/authStore';

async function fetchFile(fileUrl: string, format: string) {
  const url = new URL(resolveBackendUrl(fileUrl));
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

export async function downloadAndShareProposalPdf(proposalId: string, title?: string) {
  const hasLeft = watchScreen();
  const { pdfUrl } = await getProposalPdfUrl(proposalId);
  if (!pdfUrl) throw new Error('PDF ещё не сформирован');
  const bytes = await fetchFile(pdfUrl, 'PDF');
  if (hasLeft()) return tellNotOpened();
  await saveAndShareArrayBuffer(bytes, `${baseName(title)}.pdf`, 'Коммерческое предложение');
}

export async function downloadAndShareProposalDocx(proposalId: string, title?: string) {
  const hasLeft = watchScreen();
  const { docxUrl } = await getProposalDocxUrl(proposalId);
  if (!docxUrl) throw new Error('DOCX ещё не сформирован');
  const bytes = await fetchFile(docxUrl, 'DOCX');
  if (hasLeft()) return tellNotOpened();
  const name = `${baseName(title)}.docx`;
  await saveAndShareArrayBuffer(bytes, name, 'Коммерческое предложение (DOCX)');
}
