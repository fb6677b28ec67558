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

const isSameText = (a: string, b: string) => a.trim() !== '' && a.trim() === b.trim();

/** Whether a new document that was sent is this stored one; null where neither text nor title tells. */
function isFiledAs(sent: DealWizardItemRow, stored: DealWizardItemRow): boolean | null {
  if (sent.sourceType === 'document') return null;
  if (isSameText(sent.promptEditableBody, stored.promptEditableBody)) return true;
  if (sent.documentTitle.trim() === '') return null;
  if (!isSameText(sent.documentTitle, stored.documentTitle)) return false;
  // Many documents are called «Договор».
  return sent.promptEditableBody.trim() && stored.promptEditableBody.trim() ? null : true;
}

/**
 * A save without a response may have filed some of the new documents that it `sent`. They are taken
 * out, and what the user has typed into one since then goes into the stored one. `isUnclear` when
 * the deal has a further document that may be one of them.
 */
export function withoutFiled(
  rows: DealWizardItemRow[],
  stored: DealWizardItemRow[],
  sent: DealWizardItemRow[] = rows,
) {
  const added = new Set(stored.filter(({ id }) => !rows.some((row) => row.id === id)));
  const unfiled: DealWizardItemRow[] = [];
  const left = rows.flatMap((row) => {
    const before = sent.find(({ id }) => id === row.id);
    if (!before || !isDescribed(before)) return row;
    const filed = [...added].find((document) => isFiledAs(before, document));
    if (!filed) {
      unfiled.push(before);
      return row;
    }
    added.delete(filed);
    if (isEqual(typedTexts([row], []), typedTexts([before], []))) return [];
    const { userPrompt, promptEditableBody } = row;
    const documentTitle = row.documentTitle.trim() || filed.documentTitle;
    return { ...filed, documentTitle, userPrompt, promptEditableBody };
  });
  const isUnclear = unfiled.some((row) =>
    [...added].some((document) => isFiledAs(row, document) === null),
  );
  return { rows: left, isUnclear };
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

/**
 * A colleague may have taken a document out of the deal while its text was being changed here. Then
 * the text becomes a new document, and the user decides.
 */
export const keepTyped = (
  rows: DealWizardItemRow[],
  stored: DealWizardItemRow[],
  fresh: DealWizardItemRow[],
) =>
  rows.map((row) => {
    const before = stored.find(({ id }) => id === row.id);
    if (!before || fresh.some(({ id }) => id === row.id)) return row;
    const isTyped = !isEqual(typedTexts([row], stored), typedTexts([before], stored));
    if (!isTyped) return row;
    const { userPrompt, documentTitle, docType, promptEditableBody } = row;
    return { ...newItemRow(), userPrompt, documentTitle, docType, promptEditableBody };
  });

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

/** The rows of another draft, numbered as in the one that was previewed. */
export const withItemIds = (rows: DealWizardItemRow[], previewed: DealWizardItemRow[]) =>
  rows.map((row) => ({
    ...row,
    itemId: previewed.find(({ id }) => id === row.id)?.itemId ?? row.itemId,
  }));
