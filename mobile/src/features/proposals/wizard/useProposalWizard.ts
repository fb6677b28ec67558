import { generateProposalDocx, generateProposalPdf } from '@/api/proposalsApi';
import { useAction } from '@/data/useAction';
import { afterWrites, afterWritesOf } from '@/data/writes';
import { useDownload } from '@/files/useDownload';
import { AS_ALERT } from '@/lib/errorTexts';
import { fetchProposalDocx, fetchProposalPdf } from '../proposalDownloads';
import { type ProposalWizardOptions, useWizardBase } from './useWizardBase';
import { useWizardText } from './useWizardText';
import { useWizardTitle } from './useWizardTitle';

export type ProposalWizard = ReturnType<typeof useProposalWizard>;

export function useProposalWizard(options: ProposalWizardOptions) {
  const base = useWizardBase(options);
  const title = useWizardTitle(base);
  const text = useWizardText(base);
  const { id, isOpen, sayDone } = base;

  /** A slow upload may still run, and the file would lack its image. */
  const imagesUploaded = () =>
    Promise.all([
      afterWrites(['proposal', id, 'logo'], ['proposal', id, 'background']),
      afterWritesOf('proposalTemplate'),
    ]);
  const pdfM = useAction(
    async () => {
      await imagesUploaded();
      const result = await generateProposalPdf(id);
      // The host closes its wizard here, and by now that may be the wizard of another proposal.
      if (isOpen()) options.onCreated?.(result);
      sayDone('PDF сформирован');
    },
    { ...AS_ALERT, record: ['proposal', id, 'pdf'], changes: ['proposal'] },
  );
  const docxM = useAction(
    async () => {
      await imagesUploaded();
      await generateProposalDocx(id);
      sayDone('DOCX сформирован');
    },
    { ...AS_ALERT, record: ['proposal', id, 'docx'], changes: ['proposal'] },
  );
  const sharing = { ...AS_ALERT, open: 'share' } as const;
  const downloadPdfM = useDownload(
    () => fetchProposalPdf(id, title.form.getValues().title),
    sharing,
  );
  const downloadDocxM = useDownload(
    () => fetchProposalDocx(id, title.form.getValues().title),
    sharing,
  );

  /** Whether closing the wizard would lose something typed. */
  const hasUnsent = () => title.form.hasUnsent() || text.hasUnsent();
  const reset = () => {
    title.form.reset();
    // A running generation needs its memo again, should it fail.
    if (!text.isGenerating) text.form.reset();
  };

  return { ...base, title, text, hasUnsent, reset, pdfM, docxM, downloadPdfM, downloadDocxM };
}
