import assert from 'node:assert/strict';
import { test } from 'node:test';
import { signUp } from '../testing';

test('a document is exported from its text, or as its own file when it has none', async () => {
  const me = await signUp();
  const written = await me.post('/documents', {
    title: 'Договор',
    payload: { content: 'Текст ₽' },
  });
  const exported = (format: string, id = written.body.id) =>
    me.get(`/documents/${id}/export?format=${format}`);
  const starts = async (format: string) =>
    Buffer.from((await exported(format)).bytes).toString('latin1', 0, 4);
  assert.equal(await starts('pdf'), '%PDF');
  assert.equal(await starts('docx'), 'PK\x03\x04');
  assert.equal((await exported('exe')).status, 400);

  const scan = (await me.post('/documents', { title: 'Скан' })).body;
  const body = new FormData();
  body.append('file', new File(['снимок'], 'Скан.jpg', { type: 'image/jpeg' }));
  assert.equal((await me.post(`/documents/${scan.id}/file`, body)).status, 204);
  const { headers } = await exported('pdf', scan.id);
  assert.equal(headers.get('X-Export-Fallback'), 'original-file');
  assert.equal(headers.get('Content-Type'), 'image/jpeg');
});

test('a document made from a template gets versions as its text changes', async () => {
  const owner = await signUp();
  const party = await owner.post('/money/counterparties', { name: 'ООО «Юг»' });
  const template = await owner.post('/documents/templates', {
    type: 'contract',
    name: 'Подряд',
    contentOrFileRef: 'Заказчик: {{Контрагент}}',
  });
  const { body } = await owner.post('/documents', {
    title: 'Договор',
    templateId: template.body.id,
    payload: { content: 'Срок: год', creationPrompt: 'Срок: год' },
  });
  const path = `/documents/${body.id}`;
  const copy = await owner.post('/documents', body);
  assert.match(body.payload.content, /^Заказчик: .*\n\nСрок: год$/);
  assert.equal(copy.body.payload.content, body.payload.content);

  await owner.post(`${path}/apply-requisites`, { counterpartyId: party.body.id });
  assert.match((await owner.get(path)).body.payload.content, /^Заказчик: ООО «Юг»/);

  await owner.patch(path, { payload: { content: 'Новый текст' } });
  await owner.patch(path, { status: 'review' });
  assert.deepEqual((await owner.get(path)).body.payload, { content: 'Новый текст' });
  assert.equal((await owner.get(`${path}/versions`)).body.length, 3);
  assert.deepEqual((await owner.get(`${path}/versions/compare`)).body.added, ['Новый текст']);
});
