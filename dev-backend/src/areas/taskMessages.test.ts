import assert from 'node:assert/strict';
import { test } from 'node:test';
import { companies } from '../core/accounts';
import { anonymous, signUp } from '../testing';
import { taskMessages } from './tasks/records';

async function twoInAChat() {
  const owner = await signUp();
  const worker = await owner.invite('employee');
  const { id } = (await owner.post('/tasks', { title: 'Кровля', assigneeUserId: worker.userId }))
    .body;
  const company = companies.get(owner.companyId) ?? assert.fail();
  return { owner, worker, company, chat: `/tasks/${id}/messages`, task: `/tasks/${id}` };
}

const form = (field: string, ...files: [name: string, type: string][]) => {
  const body = new FormData();
  for (const [name, type] of files) body.append(field, new File([name], name, { type }));
  return body;
};

test('a reply quotes its message, and only the author sees read marks', async () => {
  const { owner, worker, chat } = await twoInAChat();
  const { id } = (await owner.post(chat, { body: 'Когда начнёте?' })).body;
  await worker.post(chat, { body: 'Завтра', replyToMessageId: id });
  assert.equal((await owner.post(chat, { body: ' ' })).status, 400);
  const unread = async () => (await owner.get('/tasks/summary')).body.unread;
  assert.equal(await unread(), 1);

  await owner.post(`${chat}/read`, {});
  assert.equal(await unread(), 0);
  const [asked, repliedTo] = (await worker.get(chat)).body.items;
  assert.deepEqual(repliedTo.replyTo, { body: 'Когда начнёте?', userName: 'Владелец' });
  assert.deepEqual([asked.readByOthers, repliedTo.readByOthers], [false, true]);
  assert.equal(repliedTo.readBy[0].name, 'Владелец');
});

test('files open by a URL that is new at each read and ends with the message', async () => {
  const { owner, chat } = await twoInAChat();
  const files = form('files', ['Фото.png', 'image/png'], ['Смета.pdf', 'application/pdf']);
  const { id } = (await owner.post(`${chat}/files`, files)).body;
  const voice = form('file', ['voice-1.m4a', 'audio/mp4']);
  voice.append('durationMs', '2600');
  await owner.post(`${chat}/file?kind=voice`, voice);

  const read = async () => {
    const { items } = (await owner.get(chat)).body;
    return items.flatMap((one: { payload: { attachments: object[] } }) => one.payload.attachments);
  };
  const [first, again] = [await read(), await read()];
  assert.deepEqual(
    first.map((one: { kind: string; durationMs?: number }) => [one.kind, one.durationMs]),
    [
      ['image', undefined],
      ['file', undefined],
      ['voice', 2600],
    ],
  );
  assert.equal(first[0].fileKey, again[0].fileKey);
  assert.notEqual(first[0].url, again[0].url);
  const path = first[0].url.slice(first[0].url.indexOf('/api') + 4);
  assert.equal((await anonymous.get(path)).headers.get('Content-Type'), 'image/png');
  await owner.delete(`${chat}/${id}`);
  assert.equal((await anonymous.get(path)).status, 404);
});

test('a message is changed by its author, within a day, while the task is open', async () => {
  const { owner, worker, company, chat, task } = await twoInAChat();
  const write = async () => (await worker.post(chat, { body: 'Готово' })).body.id;
  const change = (who: typeof owner | typeof worker, id: string) =>
    who.patch(`${chat}/${id}`, { body: 'Почти готово' });

  const id = await write();
  assert.equal((await change(owner, id)).status, 403);
  assert.ok((await change(worker, id)).body.editedAt);

  const old = taskMessages.of(company).insert({
    ...(taskMessages.of(company).get(id) ?? assert.fail()),
    id: 'старое',
    createdAt: new Date(Date.now() - 86_401_000).toISOString(),
  });
  assert.equal((await change(worker, old.id)).status, 403);
  assert.equal((await worker.delete(`${chat}/${old.id}`)).status, 403);

  await owner.patch(task, { status: 'done' });
  assert.equal((await worker.delete(`${chat}/${id}`)).status, 403);
  assert.equal((await worker.post(chat, { body: 'Ещё' })).status, 403);
  assert.equal((await worker.get(chat)).body.total, 2);
});

test('pages count from the first message, the tail from the last', async () => {
  const { owner, chat } = await twoInAChat();
  for (const body of ['1', '2', '3']) await owner.post(chat, { body });
  const bodies = async (query: string) =>
    (await owner.get(`${chat}?${query}`)).body.items.map((one: { body: string }) => one.body);
  assert.deepEqual(await bodies('limit=2&offset=0'), ['1', '2']);
  assert.deepEqual(await bodies('limit=2&tail=true'), ['2', '3']);
});
