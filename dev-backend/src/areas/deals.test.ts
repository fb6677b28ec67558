import assert from 'node:assert/strict';
import { test } from 'node:test';
import { signUp } from '../testing';

type Member = Awaited<ReturnType<typeof signUp>>;
const DRAFTS = '/money/deal-wizard/drafts';

const written = (more: object = {}) => ({
  itemId: 'i1',
  itemKind: 'new',
  sourceType: 'prompt',
  userPrompt: 'Ремонт зала',
  documentTitle: 'Договор с кофейней',
  docType: 'contract',
  stage: 'contract',
  promptEditableBody: null,
  ...more,
});

async function withClient(owner: Member) {
  const { body } = await owner.post('/money/counterparties', { name: 'Кофейня', type: 'client' });
  return (more: object = {}) => ({ counterpartyId: body.id, amountMode: 'auto', ...more });
}

const preview = async (owner: Member, draftId: string) =>
  (await owner.post(`${DRAFTS}/${draftId}/preview`, {})).body;

test('a previewed draft becomes a deal with its document', async () => {
  const owner = await signUp();
  const snapshot = await withClient(owner);
  const sent = { dealSnapshot: snapshot({ name: 'Ремонт', amount: 1500.5 }), items: [written()] };
  const { id } = (await owner.post(DRAFTS, sent)).body;
  assert.equal((await owner.post(`${DRAFTS}/${id}/commit`)).status, 400, 'without a preview');

  const first = await preview(owner, id);
  assert.equal(first.status, 'preview_ready');
  const text = first.items[0].promptEditableBody;
  assert.match(text, /1\s500,5 ₽/);
  const pdf = await owner.get(`${DRAFTS}/${id}/preview/i1/pdf`);
  assert.equal(Buffer.from(pdf.bytes).toString('latin1', 0, 4), '%PDF');

  const resend = async (body: string, more: object = {}) => {
    const items = [written({ promptEditableBody: body, ...more })];
    await owner.patch(`${DRAFTS}/${id}`, {
      dealSnapshot: snapshot({ name: 'Ремонт', amount: 2000 }),
      items,
    });
    return (await preview(owner, id)).items[0].promptEditableBody;
  };
  assert.equal(await resend(text), text, 'a text is kept');
  assert.match(await resend(text, { regeneratePromptWithAi: true }), /2\s000 ₽/);
  const own = 'Стороны договорились о ремонте зала без аванса.';
  assert.equal(await resend(own), own);

  const { deal } = (await owner.post(`${DRAFTS}/${id}/commit`)).body;
  assert.equal((await owner.post(`${DRAFTS}/${id}/commit`)).status, 404, 'a second time');
  const [made] = (await owner.get('/money/deals?q=кофей')).body.items;
  assert.deepEqual([made.id, made.amount, made.counterpartyName], [deal.id, '2000.00', 'Кофейня']);
  const [link] = (await owner.get(`/money/deals/${deal.id}/documents`)).body;
  assert.deepEqual([link.title, link.stage], ['Договор с кофейней', 'contract']);
  assert.equal((await owner.get(`/documents/${link.documentId}`)).body.payload.content, own);

  // Editing brings the document back as one to refresh, and changes this deal.
  const edited = (await owner.post(`${DRAFTS}/from-deal/${deal.id}`, {})).body;
  assert.equal(edited.items[0].targetDocumentId, link.documentId);
  const change = { ...edited.dealSnapshot, name: undefined, amount: 10 };
  await owner.patch(`${DRAFTS}/${edited.id}`, { dealSnapshot: change, items: [] });
  await owner.post(`${DRAFTS}/${edited.id}/commit`);
  const { items } = (await owner.get('/money/deals')).body;
  assert.deepEqual([items.length, items[0].name, items[0].amount], [1, 'Ремонт', '10.00']);
});

test('a document without a text fails alone, and says so', async () => {
  const owner = await signUp();
  const snapshot = await withClient(owner);
  const { body: empty } = await owner.post('/documents', { title: 'Скан' });
  const item = { ...written({ itemId: 'i2' }), sourceType: 'document', sourceDocumentId: empty.id };
  const sent = { dealSnapshot: snapshot(), items: [written(), item] };
  const draft = await preview(owner, (await owner.post(DRAFTS, sent)).body.id);
  assert.notEqual(draft.status, 'preview_ready');
  assert.deepEqual(
    draft.items.map((one: { lastError: string | null }) => Boolean(one.lastError)),
    [false, true],
  );
});

test('drafts belong to who makes them, and name only what the company has', async () => {
  const owner = await signUp();
  const anonymous = await signUp();
  const snapshot = await withClient(owner);
  const sent = { dealSnapshot: snapshot(), items: [] };
  const { id } = (await owner.post(DRAFTS, sent)).body;
  const manager = await owner.invite('manager');
  const employee = await owner.invite('employee');
  assert.equal((await manager.post(`${DRAFTS}/${id}/commit`)).status, 404);
  assert.equal((await employee.post(DRAFTS, sent)).status, 403);
  assert.equal((await anonymous.post(DRAFTS, sent)).status, 400);
});
