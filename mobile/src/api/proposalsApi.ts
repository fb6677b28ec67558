/*
 * Manages commercial proposals: the company's template, the proposals themselves, text generation,
 * and their PDF and DOCX files. Plain data goes through `apiRequest`, pictures through
 * `apiPostForm` as a form built by `formOfFiles`. A document takes two calls, one to generate it
 * and one to ask for its URL. The list of memo fields describes the input that text generation
 * takes.
 */
import { apiPostForm, apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';
import { formOfFiles } from '@/lib/multipart';

export type ProposalStatus = 'draft' | 'ready' | 'sent' | 'cancelled';

/**
 * `type` tells the variants apart: a paragraph has `text` and a list has `items`, while the other
 * fields of a callout or table are unknown and need checking before use.
 */
export type ProposalBlock =
  | { type: 'paragraph'; text: string }
  | { type: 'list'; items: string[] }
  | { type: 'callout' | 'table'; [field: string]: unknown };

/**
 * The blocks may be null or absent, so a section can consist of its title alone.
 */
export type ProposalSection = { key: string; title: string; blocks?: ProposalBlock[] | null };

/** What one proposal shows in place of the company's template. */
export type ProposalTemplateOverride = {
  headerText?: string | null;
  footerText?: string | null;
  name?: string | null;
  phone?: string | null;
  email?: string | null;
};

export type ProposalAiMemoKey =
  | 'promisedResult'
  | 'personalization'
  | 'problemFacts'
  | 'solutionMechanism'
  | 'scopeAndBoundaries'
  | 'metricsAndScenarios'
  | 'proofPoints'
  | 'commercialTerms'
  | 'singleCta'
  | 'freeNotes';

/**
 * Any key may be absent, even one marked as required in `PROPOSAL_AI_MEMO_FIELDS`.
 */
export type ProposalAiMemo = Partial<Record<ProposalAiMemoKey, string>>;

export type ProposalAiMemoField = {
  key: ProposalAiMemoKey;
  label: string;
  hint: string;
  required?: boolean;
};

/**
 * Holds the label and hint for each memo key. The compiler rejects an unknown key but doesn't
 * notice one left out, so a new `ProposalAiMemoKey` needs an entry added here by hand. Six of the
 * ten entries are marked `required`; `generateProposalText` doesn't look at the mark and sends the
 * memo it is given.
 */
export const PROPOSAL_AI_MEMO_FIELDS: readonly ProposalAiMemoField[] = [
  {
    key: 'promisedResult',
    label: 'Главный результат',
    hint: 'Какое новое состояние получит клиент одной фразой.',
    required: true,
  },
  {
    key: 'personalization',
    label: 'Персонализация',
    hint: 'Компания, ФИО/роль (Имя Отчество). Роли — как роли, без ярлыка «Ключевые лица».',
    required: true,
  },
  {
    key: 'problemFacts',
    label: 'Проблема и факты',
    hint: 'Ситуация → причина → последствия → цена бездействия.',
    required: true,
  },
  {
    key: 'solutionMechanism',
    label: 'Как работает решение',
    hint: 'Принцип, этапы, роль клиента, сроки, критерии.',
    required: true,
  },
  {
    key: 'scopeAndBoundaries',
    label: 'Состав и границы',
    hint: 'Что входит, объём, исключения.',
    required: true,
  },
  {
    key: 'metricsAndScenarios',
    label: 'Развёрнутый результат',
    hint: 'До/после, роли, метрики, сценарий. Можно пусто — ИИ даст ориентиры из практики как оценку.',
  },
  {
    key: 'proofPoints',
    label: 'Доказательства',
    hint: 'Кейсы, цифры, документы, ответственный.',
  },
  {
    key: 'commercialTerms',
    label: 'Коммерческие условия',
    hint: 'Цена, НДС, оплата, сроки. Можно пусто — ИИ предложит коридор стоимости из практики как ориентир.',
  },
  {
    key: 'singleCta',
    label: 'Один следующий шаг',
    hint: 'Одно действие к адресату по ИО + один контакт + срок.',
    required: true,
  },
  {
    key: 'freeNotes',
    label: 'Дополнительно',
    hint: 'Вводные для генерации; в текст КП не копируются дословно.',
  },
];

/**
 * The format and the sections go together: to save a changed memo, send the sections along with
 * it.
 */
export type ProposalBodyJson = {
  contentFormat: 'sections';
  sections: ProposalSection[];
  aiMemo?: ProposalAiMemo | null;
};

export type Proposal = {
  id: string;
  title: string;
  status: ProposalStatus;
  /** Written as free text in the past: it has a PDF but no DOCX. */
  legacyFreeform?: boolean | null;
  validUntil?: string | null;
  /**
   * Sections can appear here and inside `bodyJson`, and both may be null or absent, so a reader
   * has to handle either place being empty.
   */
  sections?: ProposalSection[] | null;
  bodyHtml?: string | null;
  /**
   * Partial when read, but `ProposalUpdateBody` takes the full shape, so fill in the format and
   * sections before sending it back.
   */
  bodyJson?: Partial<ProposalBodyJson> | null;
  templateOverrideJson?: ProposalTemplateOverride | null;
  backgroundImageUrl?: string | null;
};

export type ProposalFontMode = 'company_arial' | 'liberation_sans';

/** The part of the company's proposal template that its form saves. */
export type ProposalTemplateSettingsPatch = {
  headerText: string | null;
  accentColor: string | null;
  footerText: string | null;
  /**
   * The object is required, and an unknown part of the contact is given as null rather than left
   * out.
   */
  defaultContactPersonJson: { name: string | null; phone: string | null; email: string | null };
  /**
   * Null is a different value from 0, which is a real margin of no width.
   */
  marginTopMm: number | null;
  marginBottomMm: number | null;
  marginLeftMm: number | null;
  marginRightMm: number | null;
  fontMode: ProposalFontMode;
};

/**
 * Takes over the patch's fields, each made optional and nullable, so a field added to the patch
 * appears here by itself. The three fields below can be read but are not part of the patch.
 */
export type ProposalTemplateSettings = {
  [Field in keyof ProposalTemplateSettingsPatch]?: ProposalTemplateSettingsPatch[Field] | null;
} & {
  headerLogoUrl?: string | null;
  backgroundImageUrl?: string | null;
  safeZoneHint?: string | null;
};

type ProposalFilter = {
  crmContactId?: string;
  dealId?: string;
  projectId?: string;
  status?: ProposalStatus;
  page?: number;
  limit?: number;
};

/**
 * Holds neither a status nor links to a deal or project; sending and cancelling have calls of
 * their own.
 */
type ProposalUpdateBody = {
  title?: string;
  validUntil?: string | null;
  templateOverrideJson?: ProposalTemplateOverride | null;
  bodyJson?: ProposalBodyJson;
};

/**
 * Adds the links to contact, deal, project and counterparty, which can be given on creation but
 * not in an update.
 */
type ProposalCreateBody = ProposalUpdateBody & {
  crmContactId?: string;
  dealId?: string;
  projectId?: string;
  counterpartyId?: string | null;
};

export const getProposalTemplateSettings = () =>
  apiRequest<ProposalTemplateSettings>('/company/settings/proposal-template', 'GET');

/**
 * The type requires all the form's fields, with null for an empty one, so a save carries the full
 * set and not just what changed.
 */
export const patchProposalTemplateSettings = (body: ProposalTemplateSettingsPatch) =>
  apiRequest('/company/settings/proposal-template', 'PATCH', body);

/**
 * The picture goes in the form field 'file'. The answer isn't typed, so read the settings again to
 * get `headerLogoUrl`.
 */
export const uploadProposalTemplateLogo = (uri: string, name: string, type: string) =>
  apiPostForm('/company/settings/proposal-template/logo', formOfFiles('file', { uri, name, type }));

export const uploadProposalTemplateBackground = (uri: string, name: string, type: string) =>
  apiPostForm(
    '/company/settings/proposal-template/background',
    formOfFiles('file', { uri, name, type }),
  );

/**
 * The names after `filters` set the order in the URL, and empty values stay out: `{ limit: 20,
 * projectId: '', dealId: 'a&b' }` becomes `?dealId=a%26b&limit=20`.
 */
export const listProposals = (filters: ProposalFilter = {}) =>
  apiRequest<{ items: Proposal[]; total?: number | null }>(
    withQuery(
      '/proposals',
      query(filters, 'crmContactId', 'dealId', 'projectId', 'status', 'page', 'limit'),
    ),
    'GET',
  );

export const getProposal = (id: string) => apiRequest<Proposal>(path`/proposals/${id}`, 'GET');

export const createProposal = (body: ProposalCreateBody) =>
  apiRequest<Proposal>('/proposals', 'POST', body);

/**
 * Returns the proposal as the backend has it after the change, so the caller can replace its copy
 * without another read.
 */
export const updateProposal = (id: string, body: ProposalUpdateBody) =>
  apiRequest<Proposal>(path`/proposals/${id}`, 'PATCH', body);

/**
 * An empty prompt turns into undefined, and JSON leaves such a key out, so the body is then just
 * the memo. The answer carries the sections and the HTML, not the whole proposal, so merge it into
 * the existing one instead of replacing it.
 */
export const generateProposalText = (
  id: string,
  prompt: string | undefined,
  aiMemo: ProposalAiMemo,
) =>
  apiRequest<Pick<Proposal, 'sections' | 'bodyHtml'>>(
    path`/proposals/${id}/generate-text`,
    'POST',
    { prompt: prompt || undefined, aiMemo },
  );

/**
 * Gives no URL in its type; ask `getProposalPdfUrl` for it afterwards.
 */
export const generateProposalPdf = (id: string) =>
  apiRequest(path`/proposals/${id}/generate-pdf`, 'POST', {});

export const generateProposalDocx = (id: string) =>
  apiRequest(path`/proposals/${id}/generate-docx`, 'POST', {});

/** With `saveToCounterparty` the logo also stays on the counterparty for its next proposals. */
export const uploadProposalRecipientLogo = (
  id: string,
  uri: string,
  name: string,
  type: string,
  saveToCounterparty = false,
) =>
  apiPostForm(
    path`/proposals/${id}/recipient-logo`,
    formOfFiles('file', { uri, name, type }).append(
      'saveToCounterparty',
      String(saveToCounterparty),
    ),
  );

/**
 * Unlike the template's background, this one belongs to a single proposal, and the answer is typed
 * as that proposal.
 */
export const uploadProposalBackground = (id: string, uri: string, name: string, type: string) =>
  apiPostForm<Proposal>(
    path`/proposals/${id}/background`,
    formOfFiles('file', { uri, name, type }),
  );

/**
 * The URL may be null or absent, so check it before opening.
 */
export const getProposalPdfUrl = (id: string) =>
  apiRequest<{ pdfUrl?: string | null }>(path`/proposals/${id}/pdf-url`, 'GET');

/** The URL is empty while no DOCX was generated. */
export const getProposalDocxUrl = (id: string) =>
  apiRequest<{ docxUrl?: string | null }>(path`/proposals/${id}/docx-url`, 'GET');

/**
 * An action of its own, because `updateProposal` doesn't accept a status.
 */
export const markProposalSent = (id: string) =>
  apiRequest(path`/proposals/${id}/mark-sent`, 'POST', {});

export const cancelProposal = (id: string) => apiRequest(path`/proposals/${id}/cancel`, 'POST', {});

/**
 * The answer has no declared shape, so give it a type before relying on its fields.
 */
export const listProposalVersions = (id: string) =>
  apiRequest(path`/proposals/${id}/versions`, 'GET');
