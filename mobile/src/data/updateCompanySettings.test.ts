import { fakeBackend } from '@test/fakeBackend';
import { queryClient } from '@/lib/queryClient';
import { PROFILE_KEY } from '@/session/useAuthProfile';
import { updateCompanySettings } from './updateCompanySettings';

test("a change keeps a colleague's, and shows at once in the company and the profile", async () => {
  queryClient.setQueryData(['company', 'c'], { id: 'c', settings: {} });
  queryClient.setQueryData(PROFILE_KEY, { currentCompanyId: 'c', companySettings: {} });
  const calls = fakeBackend(() => ({ body: { id: 'c', settings: { demoMode: true } } }));
  await updateCompanySettings('c', (settings) => ({ ...settings, usageMode: 'money_only' }));

  const settings = { demoMode: true, usageMode: 'money_only' };
  expect(calls.at(-1)).toMatchObject({ method: 'PATCH', body: { settings } });
  expect(queryClient.getQueryData(['company', 'c'])).toEqual({ id: 'c', settings });
  expect(queryClient.getQueryData(PROFILE_KEY)).toMatchObject({ companySettings: settings });
  queryClient.clear();
});
