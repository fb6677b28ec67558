import { buildPayload, newDealForm, problemOf } from './dealWizardForm';
import {
  type DealWizardItemRow,
  isMeaningfulWizardItem,
  mapDraftItemsToRows,
  newItemRow,
} from './dealWizardItems';

const row = (more: Partial<DealWizardItemRow>) => ({ ...newItemRow(), itemId: 'i', ...more });
const letters = (count: number) => 'а'.repeat(count);

test.each<[Partial<DealWizardItemRow>, boolean]>([
  [{ userPrompt: ' ' }, false],
  [{ userPrompt: 'ремонт' }, true],
  [{ promptEditableBody: ` ${letters(19)} ` }, false],
  [{ promptEditableBody: letters(20) }, true],
  [{ sourceType: 'document', userPrompt: 'ремонт' }, false],
  [{ sourceType: 'document', sourceDocumentId: 'd' }, true],
  [{ itemKind: 'refresh', userPrompt: 'ремонт', targetDocumentId: ' ' }, false],
  [{ itemKind: 'refresh', targetDocumentId: 'd' }, true],
])('a row with %j makes a document: %p', (more, isCounted) => {
  expect(isMeaningfulWizardItem(row(more))).toBe(isCounted);
});

test.each<[Partial<DealWizardItemRow>, RegExp | null]>([
  [{}, /хотя бы один документ/],
  [{ promptEditableBody: letters(20) }, null],
  [{ promptEditableBody: letters(20), regeneratePromptWithAi: true }, /Введите описание/],
  [{ itemKind: 'refresh', targetDocumentId: 'd', regeneratePromptWithAi: true }, null],
])('a preview of %j is refused with: %p', (more, complaint) => {
  const problem = problemOf({ ...newDealForm({ counterpartyId: 'c' }), rows: [row(more)] });
  if (complaint) expect(problem).toMatch(complaint);
  else expect(problem).toBeNull();
});

test('what is sent is the form in the server’s terms', () => {
  const form = {
    ...newDealForm({ name: '  ', counterpartyId: ' c ' }),
    amount: '12,50',
    contractDate: '2026-05-14',
    rows: [
      row({ userPrompt: ' ремонт ', promptEditableBody: ' текст ', useAiRebuild: true }),
      row({ sourceType: 'document', sourceDocumentId: 'd', useAiRebuild: true, userPrompt: 'x' }),
      newItemRow(),
    ],
  };
  expect(buildPayload(form, '')).toEqual({
    dealSnapshot: {
      counterpartyId: 'c',
      legalEntityId: null,
      amount: 12.5,
      plannedExecutionAt: null,
      contractSignedAt: '2026-05-14T00:00:00.000Z',
      goodsRef: null,
      ownerUserId: null,
      statusId: null,
      amountMode: 'auto',
    },
    items: [
      {
        itemId: 'i',
        itemKind: 'new',
        targetDocumentId: null,
        sourceType: 'prompt',
        sourceDocumentId: null,
        userPrompt: 'ремонт',
        documentTitle: null,
        docType: 'contract',
        stage: 'contract',
        promptEditableBody: ' текст ',
      },
      {
        itemId: 'i',
        itemKind: 'new',
        targetDocumentId: null,
        sourceType: 'document',
        sourceDocumentId: 'd',
        userPrompt: null,
        documentTitle: null,
        docType: null,
        stage: 'contract',
        useAiRebuild: true,
        promptEditableBody: null,
      },
    ],
  });
  expect(buildPayload({ ...form, amount: '' }, 'd1')).toMatchObject({
    dealSnapshot: { amount: null, existingDealId: 'd1' },
  });
});

test('what a draft leaves out is filled in, and only stored documents have a stage of their own', () => {
  const draft = [
    { itemId: 7, itemKind: 'refresh', targetDocumentId: 8, sourceType: 'prompt', stage: 'upd' },
    { itemId: 'i', sourceDocumentId: 9, stage: 'upd', useAiRebuild: 1 },
  ];
  const empty = { userPrompt: '', documentTitle: '', promptEditableBody: '', docType: 'contract' };
  const off = { useAiRebuild: false, regeneratePromptWithAi: false };
  expect(mapDraftItemsToRows(draft as never)).toEqual([
    {
      ...empty,
      ...off,
      itemId: '7',
      itemKind: 'refresh',
      targetDocumentId: '8',
      sourceType: 'prompt',
      sourceDocumentId: '',
      stage: 'upd',
    },
    {
      ...empty,
      ...off,
      itemId: 'i',
      itemKind: 'new',
      targetDocumentId: '',
      sourceType: 'document',
      sourceDocumentId: '9',
      stage: 'contract',
    },
  ]);
});
