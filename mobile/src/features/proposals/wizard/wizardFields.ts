import {
  PROPOSAL_AI_MEMO_FIELDS,
  type Proposal,
  type ProposalAiMemo,
  type ProposalSection,
  type ProposalTemplateOverride,
} from '@/api/proposalsApi';
import { plainObject } from '@/format/looseValues';
import type { ProposalEntityContext } from '../proposalQueries';
import { applySectionPlainText } from '../proposalSectionText';
import { overrideFromJson } from '../templateOverride';

const DEFAULT_TITLE = 'Коммерческое предложение';

export type WizardFields = {
  title: string;
  validUntil: string;
  useCompanyTemplate: boolean;
  override: ProposalTemplateOverride;
  saveLogoToCounterparty: boolean;
  ownBandUrl: string | null;
  memo: ProposalAiMemo;
  prompt: string;
  withoutMinimum: boolean;
  /** As the server sent them. */
  sections: ProposalSection[];
  /** The edited sections' texts as typed, by position. */
  typedTexts: Record<number, string>;
  legacyBody: string;
};

export const newProposalFields = (context: ProposalEntityContext): WizardFields => ({
  title: context.defaultTitle ?? DEFAULT_TITLE,
  validUntil: '',
  useCompanyTemplate: true,
  override: {},
  saveLogoToCounterparty: Boolean(context.counterpartyId),
  ownBandUrl: null,
  memo: {},
  prompt: '',
  withoutMinimum: false,
  sections: [],
  typedTexts: {},
  legacyBody: '',
});

function validUntilInput(value: string | null | undefined) {
  if (!value) return '';
  const date = new Date(value);
  return (Number.isNaN(date.getTime()) ? String(value) : date.toISOString()).slice(0, 10);
}

const aiMemoFromProposal = ({ bodyJson }: Proposal): ProposalAiMemo => ({
  ...plainObject(bodyJson?.aiMemo),
});

export const proposalFields = (
  proposal: Proposal,
  context: ProposalEntityContext,
): WizardFields => ({
  ...newProposalFields(context),
  title: proposal.title || context.defaultTitle || DEFAULT_TITLE,
  validUntil: validUntilInput(proposal.validUntil),
  useCompanyTemplate: Object.keys(proposal.templateOverrideJson ?? {}).length === 0,
  override: overrideFromJson(proposal.templateOverrideJson),
  ownBandUrl: proposal.backgroundImageUrl || null,
  memo: aiMemoFromProposal(proposal),
  sections: proposal.sections ?? [],
  legacyBody: proposal.bodyHtml ?? '',
});

/** The labels of the required memo fields that are blank; an empty text when there are none. */
export const missingMemoLabels = ({ memo }: WizardFields) =>
  PROPOSAL_AI_MEMO_FIELDS.filter(({ key, required }) => required && !String(memo[key] ?? '').trim())
    .map(({ label }) => label)
    .join(', ');

/** An untouched section goes back exactly as it came. */
export const editedSections = ({ sections, typedTexts }: WizardFields) =>
  sections.map((section, position) => {
    const typed = typedTexts[position];
    return typed === undefined ? section : applySectionPlainText(section, typed);
  });
