import assert from 'node:assert/strict';
import { test } from 'node:test';
import { signUp } from '../testing';

test('a correction wins over the marks and leaves a day without marks absent', async () => {
  const owner = await signUp();
  const adjust = (manualHours: number | null) =>
    owner.patch(`/people/timesheet-adjustments/${owner.userId}/2025-03-03`, { manualHours });
  const day = async () =>
    (await owner.get(`/people/timesheet-summary/${owner.userId}?from=2025-03-03&to=2025-03-03`))
      .body.days[0];
  await adjust(7.5);
  assert.deepEqual([(await day()).status, (await day()).finalHours], ['absent', 7.5]);
  await adjust(null);
  assert.equal((await day()).finalHours, 0);
  assert.equal((await adjust(25)).status, 400);
});

test('a manager changes the access of employees only, and raises nobody', async () => {
  const owner = await signUp();
  const manager = await owner.invite('manager');
  const employee = await owner.invite('employee');
  const set = async (userId: string, roleInCompany: string) =>
    (await manager.patch(`/people/members/${userId}/access`, { roleInCompany })).status;
  assert.equal(await set(employee.userId, 'viewer'), 200);
  assert.equal(await set(employee.userId, 'admin'), 403);
  assert.equal(await set(manager.userId, 'admin'), 403);
  assert.equal(await set(owner.userId, 'viewer'), 403);
  assert.equal((await manager.get(`/people/payroll-entries/${owner.userId}`)).status, 403);
});

test('a complaint to the owner is hidden from managers', async () => {
  const owner = await signUp();
  const manager = await owner.invite('manager');
  const employee = await owner.invite('employee');
  await employee.post('/people/appeals', {
    type: 'complaint',
    body: 'Шум',
    addresseeRole: 'owner',
  });
  assert.equal((await manager.get('/people/company-appeals')).body.total, 0);
  const [appeal] = (await owner.get('/people/company-appeals')).body.items;
  assert.equal(appeal.bodyPreview, 'Шум');
  const response = await employee.patch(`/people/appeals/${appeal.id}`, { status: 'approved' });
  assert.equal(response.status, 403);
});
