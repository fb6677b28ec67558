import assert from 'node:assert/strict';
import { test } from 'node:test';
import { createApp } from './app';
import { PEOPLE } from './core/demoCompany';
import { DEMO_PASSWORD } from './demo';
import { demoOfToday } from './demoOfToday';

test('the demo company has payments of the day on which somebody looks', async (t) => {
  process.env.TZ = 'UTC';
  const app = createApp(undefined, demoOfToday());

  async function paymentsOf(day: string, timeZone: string) {
    const headers = { Cookie: `timeZone=${timeZone}` };
    const { email } = PEOPLE['Анна Соколова'];
    const body = JSON.stringify({ email, password: DEMO_PASSWORD });
    const login = await app.request('/api/auth/mobile/login', { method: 'POST', headers, body });
    const { accessToken } = (await login.json()) as { accessToken: string };
    const payments = await app.request(`/api/money/operations?from=${day}&to=${day}`, {
      headers: { ...headers, Authorization: `Bearer ${accessToken}` },
    });
    return ((await payments.json()) as unknown[]).length;
  }

  t.mock.timers.enable({ apis: ['Date'] });
  const found: number[] = [];
  for (const [now, timeZone, today] of [
    ['2026-12-31T21:05:00Z', 'Europe/Moscow', '2027-01-01'],
    ['2027-01-01T14:05:00Z', 'Asia/Vladivostok', '2027-01-02'],
    ['2027-01-01T21:05:00Z', 'Europe/Moscow', '2027-01-02'],
    ['2027-01-03T04:55:00Z', 'America/New_York', '2027-01-02'],
    ['2027-01-03T05:05:00Z', 'America/New_York', '2027-01-03'],
  ] as const) {
    t.mock.timers.setTime(Date.parse(now));
    found.push(await paymentsOf(today, timeZone));
  }
  const [first = 0, ...later] = found;
  assert.ok(first > 2);
  assert.deepEqual(later, [2, 2, 2, 2]);
});
