import assert from 'node:assert/strict';
import { test } from 'node:test';
import { signUp } from '../testing';

type Notice = { id: string; type: string; readAt: string | null; payload: { taskId: string } };

test('a task notifies its people, once each, until they have read about it', async () => {
  const owner = await signUp();
  const worker = await owner.invite('employee');
  const bell = async (who: typeof worker): Promise<Notice[]> =>
    (await who.get('/notifications?limit=50')).body;
  const unread = async (who: typeof worker) =>
    (await bell(who)).filter(({ readAt }) => !readAt).map(({ type }) => type);

  const task = { title: 'Заказать окна', assigneeUserId: worker.userId };
  const { id } = (await owner.post('/tasks', task)).body;
  await owner.post(`/tasks/${id}/messages`, { body: 'Нужны три створки' });
  await worker.post(`/tasks/${id}/messages`, { body: 'Беру' });
  assert.deepEqual(await unread(worker), ['task_message_created', 'task_assigned']);
  assert.deepEqual(await unread(owner), ['task_message_created']);

  const [newest] = await bell(worker);
  assert.equal(newest?.payload.taskId, id);
  // Another's notices are not for me to mark.
  await owner.post('/notifications/read', { ids: [newest?.id] });
  assert.equal((await unread(worker)).length, 2);
  await worker.post('/notifications/read', { ids: [newest?.id] });
  assert.deepEqual(await unread(worker), ['task_assigned']);
  await worker.post('/notifications/read-by-entity', { entityType: 'task', entityId: id });
  assert.deepEqual(await unread(worker), []);
  assert.equal((await unread(owner)).length, 1);
});

test('the chronicle is for administrators, their own part of it for everybody', async () => {
  const owner = await signUp();
  const worker = await owner.invite('employee', {});
  const outsider = await owner.invite('employee');
  const task = { title: 'Заказать окна', assigneeUserId: worker.userId };
  await owner.post('/tasks', task);
  const taskEvents = async (who: typeof worker, path: string) =>
    (await who.get(`${path}?entityType=task&limit=1&offset=0`)).body;

  const { items, total } = await taskEvents(owner, '/chronicle');
  assert.equal(total, 1);
  assert.deepEqual(items[0].payload, { title: task.title, status: 'new' });
  assert.equal((await worker.get('/chronicle')).status, 403);
  assert.equal((await taskEvents(worker, '/chronicle/me')).total, 1);
  assert.equal((await taskEvents(outsider, '/chronicle/me')).total, 0);
});
