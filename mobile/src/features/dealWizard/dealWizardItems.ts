import { randomUUID } from 'expo-crypto';
import type { DealDocumentStage } from '@/api/money/deals';
import type { DealWizardDraft } from '@/api/money/dealWizard';
import { isEqual } from '@/data/isEqual';
import { asText } from '@/format/looseValues';

/** One document of the deal as the user describes it. */
export type DealWizardItemRow = {
  /** Tells the row from draft to draft: the server may give its item another `itemId` in each. */
  id: string;
  itemId: string;
  /** "refresh" regenerates a document that the deal already has. */
  itemKind: 'new' | 'refresh';
  targetDocumentId?: string;
  /** "prompt": written by the AI from a description, "document": taken from the catalog. */
  sourceType: 'prompt' | 'document';
  sourceDocumentId: string;
  userPrompt: string;
  documentTitle: string;
  docType: string;
  stage: DealDocumentStage;
  useAiRebuild: boolean;
  /** The text of the last preview, as the user left it. */
  promptEditableBody: string;
  /** That text as a preview wrote it, with the sums and dates of that moment. */
  writtenBody: string;
  regeneratePromptWithAi: boolean;
};

/** A shorter text is not taken for a contract. */
const SHORTEST_BODY = 20;

export const hasBody = ({ promptEditableBody }: DealWizardItemRow) =>
  promptEditableBody.trim().length >= SHORTEST_BODY;

function randomItemId(): string {
  try {
    const id = randomUUID();
    if (id) return id;
  } catch {
    // Browsers offer no randomUUID on pages without https.
  }
  const letters = Math.random().toString(36).slice(2, 9).padEnd(7, '0');
  return `item-${Date.now()}-${letters}`;
}

export function newItemRow(): DealWizardItemRow {
  const itemId = randomItemId();
  return { ...EMPTY_ROW, id: itemId, itemId };
}

const EMPTY_ROW = {
  itemKind: 'new',
  sourceType: 'prompt',
  sourceDocumentId: '',
  userPrompt: '',
  documentTitle: '',
  docType: 'contract',
  stage: 'contract',
  useAiRebuild: false,
  promptEditableBody: '',
  writtenBody: '',
  regeneratePromptWithAi: false,
} as const;

/** Whether there is enough in a row to make a document; the others are not sent. */
export function isMeaningfulWizardItem(row: DealWizardItemRow): boolean {
  if (row.itemKind === 'refresh') return Boolean(row.targetDocumentId?.trim());
  if (row.sourceType === 'document') return row.sourceDocumentId.trim() !== '';
  return row.userPrompt.trim() !== '' || hasBody(row);
}

/**
 * The `id` of the row that stands in for a deal without documents. Once touched it gets one of its
 * own, or it would give way to a document that somebody else adds.
 */
export const BLANK_ROW = '';

const isDescribed = (row: DealWizardItemRow) =>
  row.itemKind !== 'refresh' && isMeaningfulWizardItem(row);

/** Not if both its title and its text are others: then it is a colleague's. */
const mayBeFiled = (row: DealWizardItemRow, document: DealWizardItemRow) =>
  row.sourceType === 'document' ||
  row.documentTitle.trim() === '' ||
  row.documentTitle.trim() === document.documentTitle.trim() ||
  row.promptEditableBody.trim() === document.promptEditableBody.trim();

/**
 * A save without a response has filed some of the `sent` documents. What the user has typed into one
 * since then belongs to the stored one, which is told by its text.
 */
export const withTypedSince = (
  rows: DealWizardItemRow[],
  sent: DealWizardItemRow[],
  stored: DealWizardItemRow[],
) =>
  rows.map((row) => {
    const before = sent.find(({ id }) => id === row.id);
    if (!before || !hasBody(before) || !isDescribed(row)) return row;
    if (isEqual(typedTexts([row], []), typedTexts([before], []))) return row;
    const filed = stored.find(
      (document) =>
        !rows.some(({ id }) => id === document.id) &&
        document.promptEditableBody.trim() === before.promptEditableBody.trim(),
    );
    if (!filed) return row;
    const { userPrompt, promptEditableBody } = row;
    const documentTitle = row.documentTitle.trim() || filed.documentTitle;
    return { ...filed, documentTitle, userPrompt, promptEditableBody };
  });

/** Without the first new documents, of which a save without a response has filed some in the deal. */
export function withoutFiled(rows: DealWizardItemRow[], stored: DealWizardItemRow[]) {
  const described = rows.filter(isDescribed);
  let left = stored.filter(
    (document) =>
      !rows.some(({ id }) => id === document.id) &&
      described.some((row) => mayBeFiled(row, document)),
  ).length;
  return rows.filter((row) => {
    if (left <= 0 || !isDescribed(row)) return true;
    left -= 1;
    return false;
  });
}

/** Whether the text is as a preview wrote it, and can be written again: something describes it. */
export const isAsWritten = (row: DealWizardItemRow) =>
  row.writtenBody !== '' &&
  row.promptEditableBody === row.writtenBody &&
  (row.itemKind === 'refresh' || row.userPrompt.trim() !== '');

/**
 * For a new draft, which takes every text for the user's own: those that a preview has written, and
 * nobody has touched, give way to the stored ones, or the next preview would keep their old sums.
 */
export const withoutWritten = (rows: DealWizardItemRow[], stored: DealWizardItemRow[]) =>
  rows.map((row) => {
    if (!isAsWritten(row)) return row;
    const before = stored.find(({ id }) => id === row.id);
    return { ...row, promptEditableBody: before?.promptEditableBody ?? '', writtenBody: '' };
  });

/** What the user has typed into the documents. */
export const typedTexts = (rows: DealWizardItemRow[], stored: DealWizardItemRow[]) =>
  withoutWritten(rows, stored)
    .flatMap(({ documentTitle, userPrompt, promptEditableBody }) => [
      documentTitle,
      userPrompt,
      promptEditableBody,
    ])
    .filter(Boolean);

const stageOf = (stage: unknown): DealDocumentStage =>
  stage === 'invoice' || stage === 'upd' ? stage : 'contract';

export const mapDraftItemsToRows = (items: DealWizardDraft['items']): DealWizardItemRow[] =>
  items.map((item, index) => {
    const isRefresh = item.itemKind === 'refresh';
    return {
      id: (isRefresh && asText(item.targetDocumentId)) || String(index),
      itemId: asText(item.itemId) || randomItemId(),
      itemKind: isRefresh ? 'refresh' : 'new',
      targetDocumentId: asText(item.targetDocumentId),
      sourceType: item.sourceType === 'prompt' ? 'prompt' : 'document',
      sourceDocumentId: asText(item.sourceDocumentId),
      userPrompt: asText(item.userPrompt),
      documentTitle: asText(item.documentTitle),
      docType: asText(item.docType) || 'contract',
      stage: isRefresh ? stageOf(item.stage) : 'contract',
      useAiRebuild: item.useAiRebuild === true,
      promptEditableBody: asText(item.promptEditableBody),
      writtenBody: '',
      regeneratePromptWithAi: item.regeneratePromptWithAi === true,
    };
  });
