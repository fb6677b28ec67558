import assert from 'node:assert/strict';
import { test } from 'node:test';
import { companies } from '../core/accounts';
import { signUp } from '../testing';
import { taskMessages, tasks } from './tasks/records';

const titles = (response: { body: { items: { title: string }[] } }) =>
  response.body.items.map(({ title }) => title);

test('people see their own tasks and those of their projects, and are counted the same way', async () => {
  const owner = await signUp();
  const worker = await owner.invite('employee');
  const project = (await owner.post('/projects', { name: 'Дом' })).body;
  await owner.post(`/projects/${project.id}/members`, { userId: worker.userId });

  await owner.post('/tasks', { title: 'Чужая' });
  await owner.post('/tasks', { title: 'Проектная', projectId: project.id });
  const due = new Date(Date.now() - 3 * 86_400_000).toISOString();
  const given = { title: 'Своя', assigneeUserId: worker.userId, priority: 'urgent' };
  await owner.post('/tasks', { ...given, deadlineAt: due });

  assert.deepEqual(titles(await worker.get('/tasks')), ['Своя', 'Проектная']);
  assert.deepEqual(titles(await worker.get('/tasks?mine=true')), ['Своя']);
  assert.deepEqual(titles(await owner.get('/tasks?noProject=true')), ['Своя', 'Чужая']);
  const counted = { active: 2, urgent: 1, unread: 0, overdue: 1, done: 0, failed: 0 };
  assert.deepEqual((await worker.get('/tasks/summary')).body, counted);

  const foreign = (await owner.get('/tasks')).body.items.find(
    (task: { title: string }) => task.title === 'Чужая',
  );
  for (const path of ['', '/process-context']) {
    assert.equal((await worker.get(`/tasks/${foreign.id}${path}`)).status, 404);
  }
  assert.equal((await worker.patch(`/tasks/${foreign.id}`, { title: 'Моя' })).status, 404);
});

test('closing a task shows in the evaluation of its assignees', async () => {
  const owner = await signUp();
  const worker = await owner.invite('employee');
  const { id } = (await owner.post('/tasks', { title: 'Акт', assigneeUserId: worker.userId })).body;

  assert.equal((await worker.patch(`/tasks/${id}`, { status: 'failed' })).status, 400);
  const closed = { status: 'failed', reason: 'Нет подписи', reworkCount: 2 };
  assert.equal((await worker.patch(`/tasks/${id}`, closed)).status, 200);
  assert.equal((await worker.patch(`/tasks/${id}`, { status: 'new' })).status, 403);

  const { participants, evaluationImpact } = (await owner.get(`/tasks/${id}/process-context`)).body;
  assert.deepEqual(
    participants.map(({ role }: { role: string }) => role),
    ['creator', 'assignee'],
  );
  assert.equal(evaluationImpact.length, 1);
  assert.equal(evaluationImpact[0].eventType, 'task_failed');
  assert.equal(evaluationImpact[0].payload.reason, 'Нет подписи');
  assert.equal(evaluationImpact[0].payload.reworkCount, 2);
});

test('many tasks move at once, and only with a target', async () => {
  const owner = await signUp();
  const project = (await owner.post('/projects', { name: 'Баня' })).body;
  const ids: string[] = [];
  for (const title of ['Раз', 'Два']) ids.push((await owner.post('/tasks', { title })).body.id);
  const move = (body: object) => owner.post('/tasks/bulk-reassign-project', body);

  assert.equal((await move({ taskIds: ids })).status, 400);
  assert.equal((await move({ taskIds: ids, targetProjectId: 'нет такого' })).status, 400);
  const moved = await move({ taskIds: [...ids, 'чужая'], targetProjectId: project.id });
  assert.deepEqual(moved.body, { updated: 2 });
  assert.equal((await owner.get(`/tasks?projectId=${project.id}`)).body.total, 2);
});

test('a company with 5,000 tasks loads quickly', async () => {
  const owner = await signUp();
  const company = companies.get(owner.companyId);
  assert.ok(company);
  const {
    id: __,
    createdAt: _,
    updatedAt: ___,
    ...like
  } = await (async () => {
    await owner.post('/tasks', { title: 'Образец', deadlineAt: new Date().toISOString() });
    return tasks.of(company).all()[0] ?? assert.fail();
  })();
  for (let count = 1; count < 5000; count += 1) {
    const { id } = tasks.of(company).insert({ ...like, title: `Задача ${count}` });
    taskMessages.of(company).insert({
      taskId: id,
      userId: count % 2 ? 'кто-то' : owner.userId,
      body: 'Готово',
      editedAt: null,
      replyToMessageId: null,
      readBy: [],
      payload: {},
    });
  }
  await owner.get('/tasks?limit=30');
  // Time of the processor, because a busy machine takes longer by the clock.
  const before = process.cpuUsage();
  assert.equal((await owner.get('/tasks/summary')).body.unread, 2500);
  assert.equal((await owner.get('/tasks?limit=30&unreadOnly=1')).body.total, 2500);
  const took = process.cpuUsage(before).user / 1000;
  assert.ok(took < 250, `took ${Math.round(took)} ms`);
});
