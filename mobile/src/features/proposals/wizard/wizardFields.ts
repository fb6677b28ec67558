import {
  PROPOSAL_AI_MEMO_FIELDS,
  type Proposal,
  type ProposalAiMemo,
  type ProposalBodyJson,
  type ProposalSection,
  type ProposalTemplateOverride,
} from '@/api/proposalsApi';
import { isEqual } from '@/data/isEqual';
import { plainObject } from '@/format/looseValues';
import type { ProposalEntityContext } from '../proposalQueries';
import { applySectionPlainText } from '../proposalSectionText';
import { buildTemplateOverrideJson, overrideFromJson } from '../templateOverride';

const DEFAULT_TITLE = 'Коммерческое предложение';

export type TitleFields = {
  title: string;
  validUntil: string;
  useCompanyTemplate: boolean;
  /** Only the texts that the user has changed: the others stay as they are stored by then. */
  override: ProposalTemplateOverride;
};

/** The texts that differ from the stored ones: what was typed back is no change any more. */
export const changedTexts = <Texts extends Record<string, string | null | undefined>>(
  typed: Texts,
  stored: Texts,
  /** After a save without a response: what it sent may be stored by now, so that stays a change. */
  sent: object = {},
) =>
  Object.fromEntries(
    Object.entries(typed).filter(
      ([name, text]) => name in sent || (text ?? '') !== (stored[name] ?? ''),
    ),
  ) as Texts;

export const newTitleFields = ({ defaultTitle }: ProposalEntityContext): TitleFields => ({
  title: defaultTitle ?? DEFAULT_TITLE,
  validUntil: '',
  useCompanyTemplate: true,
  override: {},
});

function validUntilInput(value: string | null | undefined) {
  if (!value) return '';
  const date = new Date(value);
  return (Number.isNaN(date.getTime()) ? String(value) : date.toISOString()).slice(0, 10);
}

export const titleFieldsOf = (
  { title, validUntil, templateOverrideJson }: Proposal,
  { defaultTitle }: ProposalEntityContext,
): TitleFields => ({
  title: title || defaultTitle || DEFAULT_TITLE,
  validUntil: validUntilInput(validUntil),
  useCompanyTemplate: Object.keys(templateOverrideJson ?? {}).length === 0,
  override: {},
});

/** Typed texts count, also once a colleague has gone back to the company's template. */
export const followsCompany = ({
  useCompanyTemplate,
  override,
}: Pick<TitleFields, 'useCompanyTemplate' | 'override'>) =>
  useCompanyTemplate && !Object.values(override).some(Boolean);

export const toTitleBody = (fields: TitleFields, stored?: Proposal) => ({
  title: fields.title.trim(),
  validUntil: fields.validUntil || null,
  templateOverrideJson: buildTemplateOverrideJson(followsCompany(fields), {
    ...overrideFromJson(stored?.templateOverrideJson),
    ...fields.override,
  }),
});

/** What the user, or the AI, has written over the stored text. */
export type TextFields = {
  memo: ProposalAiMemo;
  /** The edited sections' texts as typed, by the section's key. */
  texts: Record<string, string>;
  /** A new text, until the record has it: the server may leave saving it to the user. */
  generated: { over: ProposalSection[]; sections: ProposalSection[]; at: number } | null;
  prompt: string;
  withoutMinimum: boolean;
  saveLogoToCounterparty: boolean;
};

/** The fields that "Сохранить текст и далее" sends. */
export const SAVED_TEXT = ['memo', 'texts', 'generated'] as const;

export const newTextFields = ({ counterpartyId }: ProposalEntityContext): TextFields => ({
  memo: {},
  texts: {},
  generated: null,
  prompt: '',
  withoutMinimum: false,
  saveLogoToCounterparty: Boolean(counterpartyId),
});

export const memoOf = (stored: Proposal | undefined, typed: ProposalAiMemo): ProposalAiMemo => ({
  ...plainObject(stored?.bodyJson?.aiMemo),
  ...typed,
});

/** The labels of the required memo fields that are blank; an empty text when there are none. */
export const missingMemoLabels = (memo: ProposalAiMemo) =>
  PROPOSAL_AI_MEMO_FIELDS.filter(({ key, required }) => required && !String(memo[key] ?? '').trim())
    .map(({ label }) => label)
    .join(', ');

export function sectionsOf(stored: Proposal | undefined, generated: TextFields['generated']) {
  const sections = stored?.sections ?? [];
  return generated && isEqual(sections, generated.over) ? generated.sections : sections;
}

export const toBodyJson = (
  { memo, texts, generated }: TextFields,
  stored: Proposal,
): ProposalBodyJson => ({
  contentFormat: 'sections',
  // An untouched section goes back exactly as it came.
  sections: sectionsOf(stored, generated).map((section) => {
    const typed = texts[section.key];
    return typed === undefined ? section : applySectionPlainText(section, typed);
  }),
  aiMemo: memoOf(stored, memo),
});
