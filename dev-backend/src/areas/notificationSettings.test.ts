import assert from 'node:assert/strict';
import { test } from 'node:test';
import { signUp } from '../testing';

test('what somebody does not want to hear of does not ring', async () => {
  const owner = await signUp();
  const worker = await owner.invite('employee');
  const ringing = async () => {
    await owner.post('/tasks', { title: 'Заказать окна', assigneeUserId: worker.userId });
    return (await worker.get('/notifications?limit=50')).body.length;
  };
  const { eventFlags } = (await worker.get('/notifications/preferences')).body;
  await worker.patch('/notifications/preferences', { eventFlags: { ...eventFlags, tasks: false } });
  assert.equal(await ringing(), 0);
  const saved = (await worker.get('/notifications/preferences')).body;
  assert.deepEqual(
    [saved.eventFlags.tasks, saved.eventFlags.mail, saved.dndStart],
    [false, true, null],
  );
  await worker.patch('/notifications/preferences', { eventFlags });
  assert.equal(await ringing(), 1);
});

test('a phone is reached while it is connected', async () => {
  const owner = await signUp();
  const device = { platform: 'android', deviceId: `android-${owner.userId}`, token: 'abc' };
  const reached = async () => (await owner.post('/notifications/devices/test', {})).body.sent;
  const channelFlags = { inApp: true, fcm: true, apns: true };
  await owner.patch('/notifications/preferences', { channelFlags });
  assert.equal(await reached(), 0);
  await owner.post('/notifications/devices/register', device);
  await owner.post('/notifications/devices/register', device);
  assert.equal(await reached(), 1);
  const anonymous = await signUp();
  await anonymous.post('/notifications/devices/unregister', device);
  assert.equal(await reached(), 1);
  await owner.post('/notifications/devices/unregister', device);
  assert.equal(await reached(), 0);
});
