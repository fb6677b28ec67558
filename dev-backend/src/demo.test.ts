import assert from 'node:assert/strict';
import { test } from 'node:test';
import { DEMO_PASSWORD, seedDemo } from './demo';
import { anonymous } from './testing';

test('the demo company is filled and its people can sign in', async () => {
  const { person, people } = await seedDemo();
  assert.equal(people.length, 12);
  const { email } = person('Анна Соколова');
  const login = await anonymous.post('/auth/mobile/login', { email, password: DEMO_PASSWORD });
  assert.equal(login.status, 200);
  const accountant = { email: person('Ольга Миронова').email, password: DEMO_PASSWORD };
  assert.equal((await anonymous.post('/auth/mobile/login', accountant)).body.companies.length, 2);
});
