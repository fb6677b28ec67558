import assert from 'node:assert/strict';
import { test } from 'node:test';
import { DEMO_PASSWORD, seedDemo } from './demo';
import { stranger } from './testing';

test('the demo company is filled and its people can sign in', async () => {
  const { person, people } = await seedDemo();
  assert.equal(people.length, 12);
  const { email } = person('Ольга Миронова');
  const login = await stranger.post('/auth/mobile/login', { email, password: DEMO_PASSWORD });
  assert.equal(login.status, 200);
});
