import { skipToken, useQuery } from '@tanstack/react-query';
import { useEffect, useId, useRef } from 'react';
import { createStore, useStore } from 'zustand';
import {
  createProposal,
  generateProposalDocx,
  generateProposalPdf,
  generateProposalText,
  getProposal,
  updateProposal,
  uploadProposalBackground,
  uploadProposalRecipientLogo,
} from '@/api/proposalsApi';
import { alertDone, systemAlert } from '@/components/modals/systemAlert';
import { invalidate } from '@/data/invalidate';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { AS_ALERT, ownMessage } from '@/lib/errorTexts';
import { useIsMounted } from '@/lib/useIsMounted';
import { useNewView } from '@/lib/useNewView';
import { useKeptState } from '@/navigation/useKeptState';
import { useBandUpload, useLogoUpload } from '../imageUploads';
import { downloadAndShareProposalDocx, downloadAndShareProposalPdf } from '../proposalDownloads';
import { type ProposalEntityContext, proposalTemplateQuery } from '../proposalQueries';
import { buildTemplateOverrideJson } from '../templateOverride';
import {
  editedSections,
  missingMemoLabels,
  newProposalFields,
  proposalFields,
} from './wizardFields';

export type ProposalWizardOptions = {
  context: ProposalEntityContext;
  /** Without it a new proposal is created. */
  editProposalId?: string | null;
  /** Unique to one opening. With it the work is back after another screen has covered the host. */
  draftId?: string;
  /** Called once the PDF has been generated. */
  onCreated?: (result: unknown) => void;
};

export type ProposalWizard = ReturnType<typeof useProposalWizard>;

type Step = 1 | 2 | 3;

/** In a store, because requests may end while the wizard is unmounted under another screen. */
type Progress = { chosenStep?: Step; createdId?: string; generationStart?: number };

/** Fetched once per opening: a cached copy could be older than the last save. */
function useProposalToEdit(id: string | null | undefined) {
  const opening = useId();
  const query = useQuery({
    queryKey: ['proposal-wizard', id, opening],
    queryFn: id ? () => getProposal(id) : skipToken,
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: 0,
    retry: false,
  });
  const { error } = query;
  useEffect(() => {
    if (error) systemAlert('Ошибка', ownMessage(error));
  }, [error]);
  return query;
}

/** Refetches the lists when the wizard closes after a change, or when a change ends after that. */
function useRefetchAfterClose(isOpen: () => boolean) {
  const hasChanged = useRef(false);
  useEffect(
    () => () => {
      if (hasChanged.current) void invalidate('proposal');
    },
    [],
  );
  return () => {
    hasChanged.current = true;
    if (!isOpen()) void invalidate('proposal');
  };
}

export function useProposalWizard({
  context,
  editProposalId,
  draftId,
  onCreated,
}: ProposalWizardOptions) {
  const templateQ = useQuery(proposalTemplateQuery);
  const proposalQ = useProposalToEdit(editProposalId);
  const isOpen = useIsMounted();
  const noteChange = useRefetchAfterClose(isOpen);
  const form = useRecordForm({
    keptAs: draftId && `${draftId}/fields`,
    query: proposalQ,
    toFields: (proposal) => proposalFields(proposal, context),
    empty: newProposalFields(context),
  });
  const [progress] = useKeptState(draftId && `${draftId}/progress`, () =>
    createStore<Progress>(() => ({})),
  );
  const { chosenStep, createdId, generationStart } = useStore(progress);
  const setStep = (next: Step) => progress.setState({ chosenStep: next });
  const step = chosenStep ?? (proposalQ.data?.sections?.length ? 2 : 1);
  useNewView(step);
  const proposalId = proposalQ.data?.id ?? createdId;
  const requireId = () => {
    if (!proposalId) throw new Error('КП не найдено');
    return proposalId;
  };

  const saveTitleM = useAction(
    async () => {
      const fields = form.getValues();
      const title = fields.title.trim();
      const override = buildTemplateOverrideJson(fields.useCompanyTemplate, fields.override);
      if (editProposalId || proposalId) {
        const validUntil = fields.validUntil || null;
        await updateProposal(requireId(), { title, validUntil, templateOverrideJson: override });
      } else {
        const created = await createProposal({
          title,
          validUntil: fields.validUntil || undefined,
          crmContactId: context.crmContactId || undefined,
          dealId: context.dealId || undefined,
          projectId: context.projectId || undefined,
          counterpartyId: context.counterpartyId || undefined,
          templateOverrideJson: override ?? undefined,
        });
        progress.setState({ createdId: created.id });
        form.set({ legacyBody: created.bodyHtml ?? '' });
      }
      noteChange();
      setStep(2);
    },
    { ...AS_ALERT, keptAs: draftId && `${draftId}/save` },
  );

  const logoM = useLogoUpload('recipient-logo.png', async (uri, name, type) => {
    const { saveLogoToCounterparty } = form.getValues();
    await uploadProposalRecipientLogo(requireId(), uri, name, type, saveLogoToCounterparty);
    alertDone(
      saveLogoToCounterparty
        ? 'Логотип получателя сохранён и привязан к контрагенту'
        : 'Логотип получателя загружен',
    );
  });

  const bandM = useBandUpload(async (uri, name, type) => {
    if (!proposalId) throw new Error('Сначала создайте коммерческое предложение');
    const { backgroundImageUrl } = await uploadProposalBackground(proposalId, uri, name, type);
    form.set({ ownBandUrl: backgroundImageUrl || null });
    alertDone('Подложка загружена для этого коммерческого предложения');
  });

  const generateM = useAction(async () => {
    const fields = form.getValues();
    const missing = missingMemoLabels(fields);
    if (missing && !fields.withoutMinimum) {
      throw new Error(`Заполните памятку ИИ: ${missing} — или подтвердите генерацию без минимума`);
    }
    const request = generateProposalText(requireId(), fields.prompt, fields.memo);
    progress.setState({ generationStart: Date.now() });
    const text = await request.finally(() => progress.setState({ generationStart: undefined }));
    form.set({ sections: text.sections ?? [], typedTexts: {}, legacyBody: text.bodyHtml ?? '' });
    noteChange();
  }, AS_ALERT);

  const saveTextM = useAction(async () => {
    const fields = form.getValues();
    const sections = editedSections(fields);
    const saved = await updateProposal(requireId(), {
      bodyJson: { contentFormat: 'sections', sections, aiMemo: fields.memo },
    });
    form.set({
      sections: saved.sections?.length ? saved.sections : sections,
      typedTexts: {},
      legacyBody: saved.bodyHtml ?? '',
    });
    noteChange();
    setStep(3);
  }, AS_ALERT);

  const pdfM = useAction(async () => {
    const result = await generateProposalPdf(requireId());
    // The host closes its wizard here, and by now that may be the wizard of another proposal.
    if (isOpen()) onCreated?.(result);
    await invalidate('proposal', ['proposals']);
    alertDone('PDF сформирован');
  }, AS_ALERT);

  const docxM = useAction(async () => {
    await generateProposalDocx(requireId());
    await invalidate('proposal', ['proposals']);
    alertDone('DOCX сформирован');
  }, AS_ALERT);

  const downloadPdfM = useAction(
    () => downloadAndShareProposalPdf(requireId(), form.getValues().title),
    AS_ALERT,
  );
  const downloadDocxM = useAction(
    () => downloadAndShareProposalDocx(requireId(), form.getValues().title),
    AS_ALERT,
  );

  return {
    step,
    setStep,
    form,
    proposalQ,
    templateQ,
    hasCounterparty: Boolean(context.counterpartyId),
    generationStart,
    isGenerating: generationStart !== undefined,
    saveTitleM,
    logoM,
    bandM,
    generateM,
    saveTextM,
    pdfM,
    docxM,
    downloadPdfM,
    downloadDocxM,
  };
}
