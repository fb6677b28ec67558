import assert from 'node:assert/strict';
import { test } from 'node:test';
import { signUp } from '../testing';

test('a stage with contacts is deleted only with a target, which gets the contacts', async () => {
  const owner = await signUp();
  const [pipeline] = (await owner.get('/crm/pipelines')).body;
  const added = (await owner.post(`/crm/pipelines/${pipeline.id}/stages`, { name: 'Замер' })).body;
  assert.equal(added.orderIndex, pipeline.stages.length);
  const contact = (await owner.post('/crm/contacts', { name: 'Ирина' })).body;

  const first = `/crm/stages/${contact.stageId}`;
  for (const [query, status] of [
    ['', 400],
    [`?reassignToStageId=${contact.stageId}`, 400],
    [`?reassignToStageId=${added.id}`, 204],
  ]) {
    assert.equal((await owner.delete(first + query)).status, status);
  }
  assert.equal((await owner.get(`/crm/contacts/${contact.id}`)).body.stageId, added.id);
});

test('a contact’s task is a row of the tasks, and counts in its insights once overdue', async () => {
  const owner = await signUp();
  const contact = `/crm/contacts/${(await owner.post('/crm/contacts', { name: 'Ирина' })).body.id}`;
  const task = { title: 'Замер', priority: 'high', deadlineAt: '2020-01-01T12:00:00.000Z' };
  const { id } = (await owner.post(`${contact}/tasks`, task)).body;
  assert.equal((await owner.post(`${contact}/insights`)).body.overdueTasks, 1);
  await owner.patch(`/tasks/${id}`, { status: 'done' });
  assert.equal((await owner.get(`${contact}/tasks`)).body[0].status, 'done');
  assert.equal((await owner.post(`${contact}/insights`)).body.overdueTasks, 0);
});

test('a comment is deleted by its author or an administrator only', async () => {
  const owner = await signUp();
  const employee = await owner.invite('employee', { crm: { read: true, write: true } });
  const { id } = (await owner.post('/crm/contacts', { name: 'Ирина' })).body;
  const comments = `/crm/contacts/${id}/comments`;
  await owner.post(comments, { body: 'От владельца' });
  await employee.post(comments, { body: 'От сотрудника' });
  const [theirs, owners] = (await owner.get(comments)).body;
  assert.equal((await employee.delete(`${comments}/${owners.id}`)).status, 403);
  assert.equal((await owner.delete(`${comments}/${theirs.id}`)).status, 204);
});
