import assert from 'node:assert/strict';
import { test } from 'node:test';
import { deals } from './areas/deals/records';
import { emails } from './areas/mail/records';
import { operations } from './areas/money/records';
import { projects } from './areas/projects';
import { proposals } from './areas/proposals/records';
import { DEMO_PASSWORD, seedDemo } from './demo';
import { anonymous } from './testing';

const demo = seedDemo();

test('the demo company is filled and its people can sign in', async () => {
  const { person, people } = await demo;
  assert.equal(people.length, 12);
  const { email } = person('Анна Соколова');
  const login = await anonymous.post('/auth/mobile/login', { email, password: DEMO_PASSWORD });
  assert.equal(login.status, 200);
  const accountant = { email: person('Ольга Миронова').email, password: DEMO_PASSWORD };
  assert.equal((await anonymous.post('/auth/mobile/login', accountant)).body.companies.length, 2);
});

test('the demo company tells one story in every area', async () => {
  const { company } = await demo;
  for (const { projectId, operationDate, type } of operations.of(company).all()) {
    const project = projects.of(company).get(projectId);
    if (!project || type !== 'income') continue;
    assert.ok(project.createdAt <= operationDate, `«${project.name}» is paid before it begins`);
  }
  for (const record of [...proposals.of(company).all(), ...emails.of(company).all()]) {
    const deal = deals.of(company).get(record.dealId);
    if (deal) assert.equal(record.counterpartyId, deal.counterpartyId, deal.name);
  }
});
