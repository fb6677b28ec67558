import assert from 'node:assert/strict';
import { test } from 'node:test';
import { signUp } from '../testing';

test('a write changes what it names, clears what is null and leaves the rest', async () => {
  const me = await signUp();
  const { id } = (await me.post('/projects', { name: 'Дом', description: 'Два этажа' })).body;
  const saved = await me.patch(`/projects/${id}`, { deadlineAt: '2030-01-01T00:00:00.000Z' });
  assert.equal(saved.body.description, 'Два этажа');
  await me.patch(`/projects/${id}`, { description: null, id: 'other', memberUserIds: [] });
  const { body } = await me.get(`/projects/${id}`);
  assert.equal(body.description, null);
  assert.equal(body.deadlineAt, '2030-01-01T00:00:00.000Z');
  assert.deepEqual(body.memberUserIds, [me.userId]);
  assert.equal((await me.patch(`/projects/${id}`, { name: ' ' })).status, 400);

  const card = { userId: me.userId, payload: { snils: '1', inn: '2' } };
  await me.post('/people/employee-profiles', card);
  const merged = await me.post('/people/employee-profiles', {
    userId: me.userId,
    payload: { inn: null },
  });
  assert.deepEqual(merged.body.payload, { snils: '1', inn: null });
});

test('a list is cut, searched and filtered; fixed paths win over records', async () => {
  const me = await signUp();
  for (const name of ['Окна', 'Двери', 'Дверные ручки']) {
    await me.post('/money/counterparties', { name, type: name === 'Окна' ? 'client' : 'supplier' });
  }
  const names = async (query: string) =>
    (await me.get(`/money/counterparties${query}`)).body.map((one: { name: string }) => one.name);
  assert.deepEqual(await names(''), ['Двери', 'Дверные ручки', 'Окна']);
  assert.deepEqual(await names('?search=ДВЕР&limit=1&offset=1'), ['Дверные ручки']);
  assert.deepEqual(await names('?type=client'), ['Окна']);
  assert.deepEqual((await me.get('/projects/registry')).body.items, []);
});

test('nothing of one company is seen or changed from another', async () => {
  const mine = await signUp();
  const other = await signUp();
  const { id } = (await mine.post('/projects', { name: 'Тайный' })).body;
  assert.equal((await other.get('/projects')).body.total, 0);
  assert.equal((await other.get(`/projects/${id}`)).status, 404);
  assert.equal((await other.patch(`/projects/${id}`, { name: 'Чужой' })).status, 404);
  assert.equal((await other.delete(`/projects/${id}`)).status, 404);
  assert.equal((await other.get(`/companies/${mine.companyId}`)).status, 404);
  assert.equal((await mine.get(`/projects/${id}`)).body.name, 'Тайный');
});

test('rights go by role and by the access map', async () => {
  const owner = await signUp();
  const see = { read: true, write: false };
  const viewer = await owner.invite('viewer');
  const employee = await owner.invite('employee', { projects: see });
  const manager = await owner.invite('manager');
  const project = { name: 'Общий' };
  assert.equal((await viewer.post('/projects', project)).status, 403);
  assert.equal((await employee.post('/projects', project)).status, 403);
  assert.equal((await manager.post('/projects', project)).status, 201);
  assert.equal((await employee.get('/projects/registry')).body.total, 1);
  assert.equal((await manager.get('/company/files')).status, 403);
  assert.equal((await manager.get('/companies/invitations')).status, 403);

  const access = `/people/members/${employee.userId}/access`;
  await owner.patch(access, { roleInCompany: 'employee', moduleAccess: {} });
  assert.equal((await employee.get('/projects/registry')).status, 403);
  const alone = await owner.patch(`/people/members/${owner.userId}/access`, {
    roleInCompany: 'viewer',
  });
  assert.equal(alone.status, 400);
  await owner.post(`/people/members/${employee.userId}/remove`, {});
  assert.equal((await employee.get('/auth/profile')).status, 401);
});
