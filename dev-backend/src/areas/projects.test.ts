import assert from 'node:assert/strict';
import { test } from 'node:test';
import { signUp } from '../testing';

test('a project’s tasks are listed without the right to tasks, and keep it from deletion', async () => {
  const owner = await signUp();
  const reader = await owner.invite('employee', {
    projects: { read: true, write: false },
    tasks: { read: false, write: false },
  });
  const { id } = (await owner.post('/projects', { name: 'Баня' })).body;
  await owner.post(`/projects/${id}/members`, { userId: reader.userId });
  await owner.post('/tasks', { title: 'Залить фундамент', projectId: id });

  assert.equal((await reader.get(`/tasks?projectId=${id}`)).body.total, 1);
  assert.equal((await reader.get('/tasks')).status, 403);
  assert.equal((await owner.delete(`/projects/${id}`)).status, 400);
  const empty = (await owner.post('/projects', { name: 'Пустой' })).body;
  assert.equal((await owner.delete(`/projects/${empty.id}`)).status, 204);
});
