import assert from 'node:assert/strict';
import { test } from 'node:test';
import { signUp } from '../testing';

type Person = Pick<Awaited<ReturnType<typeof signUp>>, 'get'>;

const mine = async (who: Person) => (await who.get('/reminders?limit=200')).body.items;
const rung = async (who: Person) =>
  (await who.get('/notifications?limit=50')).body.map(({ type, body, readAt }: never) => [
    type,
    body,
    readAt !== null,
  ]);

const yesterday = { localDate: '2025-03-02', localTime: '04:30:00', timezone: 'Asia/Novosibirsk' };
const later = { localDate: '2999-07-01', localTime: '09:00:00', timezone: 'Europe/Moscow' };

test('a reminder rings once at its own wall clock, and is quiet once it is handled', async () => {
  const owner = await signUp();
  await owner.post('/reminders', { text: 'Позвонить', ...yesterday, channel: 'in_app' });
  const [{ id, ...reminder }] = await mine(owner);
  assert.equal(reminder.remindAtUtc, '2025-03-01T21:30:00.000Z');
  assert.equal(reminder.status, 'sent');
  assert.deepEqual(await rung(owner), [['reminder_due', 'Позвонить', false]]);

  const snoozeToUtc = '2999-07-01T06:15:00.000Z';
  await owner.patch(`/reminders/${id}/status`, { status: 'snoozed', snoozeToUtc });
  const [snoozed] = await mine(owner);
  assert.deepEqual(
    [snoozed.status, snoozed.localDate, snoozed.localTime],
    ['snoozed', '2999-07-01', '13:15:00'],
  );
  assert.deepEqual(await rung(owner), [['reminder_due', 'Позвонить', true]]);

  await owner.patch(`/reminders/${id}`, { text: 'Написать', ...later });
  assert.deepEqual((await mine(owner))[0].status, 'pending');
  await owner.patch(`/reminders/${id}/status`, { status: 'done' });
  assert.equal((await mine(owner))[0].status, 'done');
});

test('what can not be read is refused, and so is another person', async () => {
  const owner = await signUp();
  const colleague = await owner.invite('employee');
  for (const wrong of [{ text: ' ' }, { localDate: '' }, { timezone: 'Mars/Base' }]) {
    const body = { text: 'Позвонить', ...later, ...wrong };
    assert.equal((await owner.post('/reminders', body)).status, 400);
  }
  const { id } = (await owner.post('/reminders', { text: 'Позвонить', ...later })).body;
  assert.equal((await colleague.delete(`/reminders/${id}`)).status, 404);
  assert.equal((await owner.delete(`/reminders/${id}`)).status, 204);
});

test('a common reminder rings for its recipients and is taken back by its author', async () => {
  const owner = await signUp();
  const [anna, boris] = [await owner.invite('employee'), await owner.invite('viewer')];
  const common = async (who: Person) => (await who.get('/reminders/common')).body;
  const staff = (await owner.get('/reminders/staff')).body;
  assert.deepEqual(new Set(staff.map(({ id }: never) => id)), new Set([anna.userId, boris.userId]));

  const send = (recipientIds: string[], when = later) =>
    owner.post('/reminders/common', { text: 'Сдать отчёт', ...when, recipientIds });
  assert.equal((await send([])).status, 400);
  assert.equal((await send(['somebody'])).status, 400);
  await send([anna.userId], yesterday);
  assert.deepEqual(await rung(anna), [['reminder_due', 'Сдать отчёт', false]]);
  assert.deepEqual(await rung(boris), []);

  const { id } = (await send([anna.userId, boris.userId])).body;
  await boris.post(`/reminders/common/${id}/done`, {});
  assert.equal((await common(boris)).length, 0);
  await owner.post(`/reminders/common/${id}/delete`, {});
  const seen = (await common(anna)).map(({ ownerName, cancelled }: never) => [
    ownerName,
    cancelled,
  ]);
  assert.deepEqual(seen, [
    ['Владелец', false],
    ['Владелец', true],
  ]);
});
