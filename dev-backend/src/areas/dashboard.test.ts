import assert from 'node:assert/strict';
import { test } from 'node:test';
import { signUp } from '../testing';

const MAY = 'from=2026-05-01&to=2026-05-31';

test('the dashboard and the finance report count the operations of the period', async () => {
  const owner = await signUp();
  const create = async (path: string, body: object) => (await owner.post(path, body)).body.id;
  const [{ id: legalEntityId }] = (await owner.get('/companies/legal-entities')).body;
  const accountId = await create('/money/accounts', { name: 'Касса', type: 'cash', legalEntityId });
  for (const [type, amount, day] of [
    ['income', 900.1, '05-01'],
    ['expense', 300, '05-31'],
    ['income', 5000, '06-01'],
  ]) {
    const itemId = await create('/money/items', { name: `Статья ${day}`, type });
    const operationDate = `2026-${day}T00:00:00.000Z`;
    await create('/money/operations', { type, amount, accountId, itemId, operationDate });
  }
  await create('/money/plans', {
    periodType: 'month',
    periodStart: '2026-05-01',
    plannedIncome: 1000,
    plannedExpense: 400,
    plannedProfit: 600,
  });

  const { money } = (await owner.get(`/dashboard?${MAY}&periodType=month`)).body.widgets;
  assert.deepEqual(money.period, { income: '900.10', expense: '300.00', profit: '600.10' });
  assert.deepEqual(money.traffic, { income: 'yellow', profit: 'green' });
  const rows = (await owner.get(`/reports/finance?${MAY}`)).body;
  assert.equal(rows.length, 2);
  assert.deepEqual([rows[0].income_total, rows[1].expense_total], ['900.10', '300.00']);

  const employee = await owner.invite('employee', { dashboard: { read: true, write: true } });
  assert.equal((await employee.get(`/dashboard?${MAY}`)).status, 403);
});

test('a report has one schedule, which a reader may not change', async () => {
  const owner = await signUp();
  const reader = await owner.invite('manager', { reports: { read: true, write: false } });
  const schedule = (cron: string) => ({ reportType: 'tasks', cron, recipients: ['a@example.ru'] });
  await owner.post('/reports/schedules', schedule('0 0 9 * * 1'));
  await owner.post('/reports/schedules', schedule('0 0 9 5 * *'));
  assert.equal((await reader.post('/reports/schedules', schedule('0 0 9 * * *'))).status, 403);
  const stored = (await reader.get('/reports/schedules')).body;
  assert.deepEqual([stored.length, stored[0].cron], [1, '0 0 9 5 * *']);
});
