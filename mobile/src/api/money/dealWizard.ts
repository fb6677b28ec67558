import { apiGetBlob, apiRequest } from '@/lib/apiClient';
import { path } from '@/lib/apiPath';
import type { DealDocumentStage } from './deals';

/** The documents from which a new one may be made. */
export type DealWizardSources = { catalogItems?: { id: string; title: string }[] | null };

/** The deal as the wizard will write it. */
export type DealSnapshot = {
  name?: string | null;
  counterpartyId: string;
  /** Only when an existing deal is edited. */
  existingDealId?: string | null;
  legalEntityId: string | null;
  amount: number | string | null;
  plannedExecutionAt: string | null;
  contractSignedAt: string | null;
  goodsRef: string | null;
  ownerUserId: string | null;
  /** Null for the default status. */
  statusId: string | null;
  amountMode: 'auto';
};

/** One document of the deal. */
export type DealWizardDraftItem = {
  itemId: string;
  /** "refresh" rebuilds the target, a document that the deal already has. */
  itemKind: 'new' | 'refresh';
  targetDocumentId: string | null;
  sourceType: 'prompt' | 'document';
  sourceDocumentId: string | null;
  userPrompt: string | null;
  documentTitle: string | null;
  docType: string | null;
  stage: DealDocumentStage;
  useAiRebuild?: boolean | null;
  promptEditableBody: string | null;
  regeneratePromptWithAi?: boolean | null;
};

export type DealWizardDraftPayload = { dealSnapshot: DealSnapshot; items: DealWizardDraftItem[] };

export type DealWizardDraft = {
  id: string;
  /** "preview_ready" when every item was rendered. */
  status?: string | null;
  dealSnapshot: DealSnapshot;
  items: (DealWizardDraftItem & {
    /** Set when the item has a preview. */
    previewPdfKey?: string | null;
    lastError?: string | null;
  })[];
};

export const dealWizardSources = () =>
  apiRequest<DealWizardSources>('/money/deal-wizard/sources', 'GET');

export const createDealWizardDraft = (payload: DealWizardDraftPayload) =>
  apiRequest<DealWizardDraft>('/money/deal-wizard/drafts', 'POST', payload);

export const createDealWizardDraftFromDeal = (dealId: string) =>
  apiRequest<DealWizardDraft>(path`/money/deal-wizard/drafts/from-deal/${dealId}`, 'POST', {});

export const updateDealWizardDraft = (draftId: string, payload: DealWizardDraftPayload) =>
  apiRequest(path`/money/deal-wizard/drafts/${draftId}`, 'PATCH', payload);

export const previewDealWizardDraft = (draftId: string) =>
  apiRequest<DealWizardDraft>(path`/money/deal-wizard/drafts/${draftId}/preview`, 'POST', {});

export const fetchDealWizardPreviewPdfBlob = (draftId: string, itemId: string) =>
  apiGetBlob(path`/money/deal-wizard/drafts/${draftId}/preview/${itemId}/pdf`);

export const fetchDealWizardPreviewDocxBlob = (draftId: string, itemId: string) =>
  apiGetBlob(path`/money/deal-wizard/drafts/${draftId}/preview/${itemId}/docx`);

/** Writes the deal and its documents as the draft holds them. */
export const commitDealWizardDraft = (draftId: string) =>
  apiRequest<{ deal?: { id: string } | null }>(
    path`/money/deal-wizard/drafts/${draftId}/commit`,
    'POST',
    {},
  );

export const discardDealWizardDraft = (draftId: string) =>
  apiRequest(path`/money/deal-wizard/drafts/${draftId}`, 'DELETE');
