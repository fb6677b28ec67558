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
