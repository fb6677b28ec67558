import assert from 'node:assert/strict';
import { test } from 'node:test';
import { signUp } from '../testing';

type Member = Pick<Awaited<ReturnType<typeof signUp>>, 'get' | 'post'>;

async function ask(member: Member, message: string) {
  const { conversationId } = (await member.post('/advisor/message', { message })).body;
  const path = `/advisor/dialogs/${conversationId}/messages`;
  const [question, answer] = (await member.get(path)).body.items;
  return { conversationId, path, question, answer };
}

test('a proposed task is created once, and only by the owner of the dialog', async () => {
  const owner = await signUp();
  const admin = await owner.invite('admin');
  const { conversationId, path, answer } = await ask(owner, 'Создай задачу Сверить акты');
  const action = { conversationId, messageId: answer.id, actionId: answer.payload.actions[0].id };
  assert.equal((await admin.get(path)).status, 404);
  assert.equal((await admin.post('/advisor/message/confirm', action)).status, 404);

  const { entityId } = (await owner.post('/advisor/message/confirm', action)).body;
  assert.equal((await owner.get(`/tasks/${entityId}`)).body.title, 'Сверить акты');
  assert.equal((await owner.post('/advisor/message/confirm', action)).status, 400);
});

test('a question is deleted together with its answer', async () => {
  const owner = await signUp();
  const { path, question } = await ask(owner, 'Помоги с договором');
  await owner.delete(`/advisor/messages/${question.id}`);
  assert.deepEqual((await owner.get(path)).body.items, []);
});

test('names no figures to a member who may not see the money', async () => {
  const owner = await signUp();
  const employee = await owner.invite('employee', {
    advisor: { read: true, write: true },
    finance: { read: false, write: false },
  });
  assert.match((await ask(employee, 'Разбери мои расходы')).answer.content, /нет доступа/);
});

test('help leads to a section, or says that it has no answer', async () => {
  const owner = await signUp();
  const { conversationId } = (await owner.post('/help/message', { message: 'Где отчёты?' })).body;
  await owner.post('/help/message', { message: 'Какая погода?', conversationId });
  const { items } = (await owner.get(`/help/conversations/${conversationId}/messages`)).body;
  assert.deepEqual(items[1].payload, { route: '/app/reports' });
  assert.deepEqual(items[3].payload, { fallbackTriggered: true });
});
