import {
  generateProposalDocx,
  generateProposalPdf,
  getProposalDocxUrl,
  getProposalPdfUrl,
  type Proposal,
} from '@/api/proposalsApi';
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

export type ProposalFormat = 'pdf' | 'docx';

const FORMATS = {
  pdf: {
    make: generateProposalPdf,
    urlOf: async (id: string) => (await getProposalPdfUrl(id)).pdfUrl,
    shareTitle: 'Коммерческое предложение',
  },
  docx: {
    make: generateProposalDocx,
    urlOf: async (id: string) => (await getProposalDocxUrl(id)).docxUrl,
    shareTitle: 'Коммерческое предложение (DOCX)',
  },
};

/**
 * `isMadeAnew` for one that can still be corrected: the file made before may have the old price. The
 * first file is left to the wizard, because it turns a draft into a finished proposal.
 */
export async function fetchProposal(
  format: ProposalFormat,
  { id, title }: Pick<Proposal, 'id' | 'title'>,
  isMadeAnew: boolean,
): Promise<DownloadedFile> {
  const { make, urlOf, shareTitle } = FORMATS[format];
  const label = format.toUpperCase();
  let url = await urlOf(id);
  if (url && isMadeAnew) {
    await make(id);
    url = await urlOf(id);
  }
  if (!url) throw new Error(`${label} ещё не сформирован`);
  return {
    arrayBuffer: await fetchFile(url, label),
    filename: `${baseName(title)}.${format}`,
    title: shareTitle,
  };
}
