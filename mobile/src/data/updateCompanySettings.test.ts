import { fakeBackend } from '@test/fakeBackend';
import { updateCompanySettings } from './updateCompanySettings';

it('keeps both of two quick saves and unknown keys, also behind a failed save', async () => {
  let company: unknown = { settings: { unknownKey: 1 } };
  let saves = 0;
  fakeBackend(({ method, body }) => {
    if (method === 'PATCH' && ++saves === 1) return { status: 500 };
    if (method === 'PATCH') company = body;
    return { body: company };
  });
  const results = await Promise.allSettled([
    updateCompanySettings('c1', (settings) => ({ ...settings, demoMode: true })),
    updateCompanySettings('c1', (settings) => ({ ...settings, usageMode: 'money_only' })),
    updateCompanySettings('c1', (settings) => ({ ...settings, trainingModuleEnabled: true })),
  ]);
  expect(results.map(({ status }) => status)).toEqual(['rejected', 'fulfilled', 'fulfilled']);
  expect(company).toEqual({
    settings: { unknownKey: 1, usageMode: 'money_only', trainingModuleEnabled: true },
  });
});
