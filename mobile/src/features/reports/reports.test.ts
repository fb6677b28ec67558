import { fakeBackend } from '@test/fakeBackend';
import { renderHookInApp } from '@test/render';
import { act, waitFor } from '@testing-library/react-native';
import { reportScheduleCron, splitRecipients } from './reportSchedule';
import { reportColumns, reportRows, reportSummary } from './reportTable';
import { useReportsScreenState } from './useReportsScreenState';

test.each([
  ['weekly', '09:00', '0', '1', '0 0 9 * * 0'],
  ['weekdays', '18:30', '1', '1', '0 30 18 * * 1-5'],
  ['monthly', '07:05', '1', '31', '0 5 7 28 * *'],
  ['daily', 'утро', '1', '1', '0 0 9 * * *'],
])('%s at %s', (mode, time, weekday, monthDay, cron) => {
  expect(reportScheduleCron(mode, time, weekday, monthDay)).toBe(cron);
});

test('splits recipients at commas, semicolons and line breaks only', () => {
  expect(splitRecipients(' a@b.ru , c@d.ru;\n\ne f ')).toEqual(['a@b.ru', 'c@d.ru', 'e f']);
});

test.each([
  [
    [{ income_total: '1500.5' }, { expense_total: 500 }],
    'Доход 1500.50 / Расход 500.00 / Профит 1000.50',
  ],
  [[], 'Доход 0.00 / Расход 0.00 / Профит 0.00'],
  [[{ income_total: 'нет' }, null], 'Доход — / Расход 0.00 / Профит —'],
  [{ message: 'no list' }, '—'],
  [undefined, '—'],
])('sums up %j', (response, summary) => {
  expect(reportSummary('finance', reportRows(response as never))).toBe(summary);
});

test('takes the columns from all rows', () => {
  expect(reportColumns([{ b: 1 }, { a: 1, b: 2 }])).toEqual(['b', 'a']);
});

test('the schedule of a chosen report is saved a second time', async () => {
  let schedules: object[] = [];
  const calls = fakeBackend(({ method, path, body }) => {
    if (method === 'POST')
      schedules = [{ ...(body as object), id: '1', recipientsJson: ['a@b.ru'] }];
    const companies = [{ id: 'c', name: 'Север', roleInCompany: 'owner' }];
    if (path === '/auth/profile') return { body: { currentCompanyId: 'c', companies } };
    return { body: path === '/reports/schedules' ? schedules : [] };
  });
  const { result } = renderHookInApp(useReportsScreenState);
  await waitFor(() => expect(result.current.schedulesQ.data).toEqual([]));
  act(() => result.current.scheduleForm.set({ scheduleType: 'deals' }));
  for (const times of [1, 2]) {
    act(() => result.current.scheduleForm.set({ recipientsInput: 'a@b.ru' }));
    await act(async () => result.current.upsertScheduleM.mutate());
    await waitFor(() => expect(result.current.schedulesQ.data).toMatchObject([{ id: '1' }]));
    expect(calls.filter(({ method }) => method === 'POST')).toHaveLength(times);
  }
});
